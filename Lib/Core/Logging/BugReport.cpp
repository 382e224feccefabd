/*
 * Collects the facts for a bug report from `Services`, and can reopen the limit on reports.
 */
#include "Lib/Core/Logging/BugReport.h"
#include "Lib/Core/Utils/Services.h"

namespace qd {

BugContext BugContext::Create() {
    return {Services::DeviceInfoDictionary(), Services::SessionInfoDictionary(), Services::QualitySettings()};
}

std::string BugContext::UserId() const { return ToText(*SessionInfo->Find("game_user_id")); }

std::string BugContext::GameUpTime() const {
    return ToText(*SessionInfo->Find("time")->Object<ValueMap>()->Find("gameUpTime"));
}

void BugReport::EnsureNextRemoteIsSubmitted() {
    // Lowers the count to 2 of 3, which leaves room for one report.
    if (!CanLogRemoteErrors()) ErrorsLoggedAlready = MAX_ERRORS - 1;
}

}  // namespace qd
