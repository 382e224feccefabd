#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Base/Value.h"

namespace qd {

// Sends events, which are a tag with named values, to analytics. `AnalyticsService` sets these functions; until then
// nothing is sent.
struct Analytics {
    using Sender = Slot<void(std::string_view tag, const ValueMap& data)>;
    inline static Sender LogEvent;
    inline static Sender LogEventQuiet;  // like `LogEvent`, but writes no line to the log
    inline static Sender LogEvent2;      // sends to a second analytics server
};

}  // namespace qd
