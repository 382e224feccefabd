#pragma once
#include "Platform/Base/Value.h"

namespace qd {

// The state of the device and of this run at one moment. Main thread.
struct BugContext {
    static BugContext Create();
    std::string UserId() const;
    std::string GameUpTime() const;

    Ref<ValueMap> DeviceInfo, SessionInfo, QualitySettings;
};

// An error report to the developers.
struct BugReport : ZelObject {
    static constexpr int MAX_ERRORS = 3;  // the most reports that are sent in one run
    inline static std::atomic<int> ErrorsLoggedAlready = 0;
    static bool CanLogRemoteErrors() { return ErrorsLoggedAlready < MAX_ERRORS; }
    static void EnsureNextRemoteIsSubmitted();  // the next report is sent even if the limit is reached

    std::string Key, Message, Stack;
    std::string ExceptionType, ExceptionMessage;  // empty when there was no exception
    std::optional<BugContext> Context;
    std::string LastPreviousErrors, Log;  // as they were when the report was made
};

}  // namespace qd
