#pragma once
#include "Platform/Base/Value.h"

namespace qd {

// What is known about the device and about this run at one moment. Main thread.
struct BugContext {
    static BugContext Create();
    std::string UserId() const;
    std::string GameUpTime() const;

    Ref<ValueMap> DeviceInfo, SessionInfo, QualitySettings;
};

struct BugReport : ZelObject {
    static constexpr int MAX_ERRORS = 3;  // in one run
    inline static std::atomic<int> ErrorsLoggedAlready = 0;
    static bool CanLogRemoteErrors() { return ErrorsLoggedAlready < MAX_ERRORS; }
    static void EnsureNextRemoteIsSubmitted();  // the next report is sent even if there were `MAX_ERRORS` already

    std::string Key, Message, Stack;
    std::string ExceptionType, ExceptionMessage;  // "" if the error wasn't an exception
    std::optional<BugContext> Context;
    std::string LastPreviousErrors, Log;  // as they were when the error occurred
};

}  // namespace qd
