#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// Shows a panel on the map of a sector that exists only for an event, or that is about to close. There is one object
// for each session.
class EventSectorDisplay : public Disposable {
public:
    EventSectorDisplay();
private:
    void Show();
};

}  // namespace qd
