#pragma once
#include "Platform/Base/Event.h"
#include <string_view>

namespace qd {

class ILogGenericEventComms {
public:
    virtual ~ILogGenericEventComms() = default;
    virtual bool CanLogGenericEvent() const = 0;
    virtual void LogGenericEvent(std::string_view tag, std::string_view jsonBlob) = 0;
    Event<> OnEnableGenericEventLog;  // raised when events can be sent from now on
};

}  // namespace qd
