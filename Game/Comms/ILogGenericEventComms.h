#pragma once
#include "Platform/Base/Event.h"
#include <string_view>

namespace qd {

// A way out for analytics events.
class ILogGenericEventComms {
public:
    virtual ~ILogGenericEventComms() = default;
    virtual bool CanLogGenericEvent() const = 0;  // whether one that is sent now goes out
    virtual void LogGenericEvent(std::string_view tag, std::string_view jsonBlob) = 0;
    Event<> OnEnableGenericEventLog;  // from now on they go out
};

}  // namespace qd
