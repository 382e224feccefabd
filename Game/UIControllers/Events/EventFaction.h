#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct EventFactionInitData : DialogInitProperties {
    explicit EventFactionInitData(std::string_view eventId) : EventId(eventId) {}
    const std::string EventId;
};

}  // namespace qd
