#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Shows what an event is about, how long it runs, and its prizes. `eventId` is that of its object in the base.
struct EventInfoInitData : DialogInitProperties {
    explicit EventInfoInitData(std::string_view eventId) : EventId(eventId) {}
    const std::string EventId;
};

}  // namespace qd
