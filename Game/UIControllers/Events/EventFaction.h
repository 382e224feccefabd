#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the dialog in which the player chooses their side in an event.
struct EventFactionInitData : DialogInitProperties {
    explicit EventFactionInitData(std::string_view eventId) : EventId(eventId) {}
    const std::string EventId;
};

}  // namespace qd
