#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// Over a sector that is there for an event, or that is about to close, stands what it is and how long one can stay. One
// for each session.
class BaseEncounters : public Disposable {
public:
    BaseEncounters();
private:
    void Show();
};

}  // namespace qd
