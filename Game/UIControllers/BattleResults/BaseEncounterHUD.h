#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// Shows a panel over a sector that exists for an event, or that is about to close: what it is, and how long the player
// can stay. There is one for each session.
class BaseEncounters : public Disposable {
public:
    BaseEncounters();
private:
    void Show();
};

}  // namespace qd
