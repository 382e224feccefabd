#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens a popup that says what an event is about, how long it runs, and which prizes there are. `eventId` is the id of
// the event's object in the base.
struct EventInfoInitData : DialogInitProperties {
    explicit EventInfoInitData(std::string_view eventId) : EventId(eventId) {}
    const std::string EventId;
};

}  // namespace qd
