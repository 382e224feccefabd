#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

// Shows a panel on the map of a sector that exists only for an event, or that is about to close. The panel says what
// the sector is for, and how long the player can stay. There is one object for each session.
class EventSectorDisplay : public Disposable {
public:
    EventSectorDisplay();
private:
    void Show();
};

}  // namespace qd
