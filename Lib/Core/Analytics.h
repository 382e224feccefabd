#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Base/Value.h"

namespace qd {

// Functions that send events to analytics: a tag and named values. The game's metrics service sets them; until then
// nothing is sent.
struct Analytics {
    using Sender = Slot<void(std::string_view tag, const ValueMap& data)>;
    inline static Sender LogEvent;
    inline static Sender LogEventQuiet;  // the same, but without a line in the log
    inline static Sender LogEvent2;      // over the second channel
};

}  // namespace qd
