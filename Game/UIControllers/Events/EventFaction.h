#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Asks for which side the player fights in an event that has some.
struct EventFactionInitData : DialogInitProperties {
    explicit EventFactionInitData(std::string_view eventId) : EventId(eventId) {}
    const std::string EventId;
};

}  // namespace qd
