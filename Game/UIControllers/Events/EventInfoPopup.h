#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What an event is about, how long it runs, and the prizes on its way, by its object in the base.
struct EventInfoInitData : DialogInitProperties {
    explicit EventInfoInitData(std::string_view eventId) : EventId(eventId) {}
    const std::string EventId;
};

}  // namespace qd
