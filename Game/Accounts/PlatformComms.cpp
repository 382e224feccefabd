#include "Game/Accounts/PlatformComms.h"
#include "Game/Doors/Accounts.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(OfferPrice)
DESCRIBE_RECORD(OfferPricingResponse)
DESCRIBE_RECORD(PlatformAchievementDescr)
DESCRIBE_RECORD(PlatformAchievementListResponseDescr)
DESCRIBE_RECORD(PlatformAchievementPostResultDescr)
DESCRIBE_RECORD(PlatformAchievementOKDescr)

static constexpr Logger platformLog = Log::GetLoggerForClass<PlatformComms>();

PlatformComms::PlatformComms() { doors::Accounts::PlatformType.Set<&PlatformComms::PlatformType>(this); }

NullPlatformComms::NullPlatformComms() { platformLog.Warn("Platform comms have not been setup for this platform"); }

void PlatformComms::ShowAchievementWindow() {
    platformLog.Error("Achievement window is not available in this configuration");
}

void PlatformComms::RequestPlatformAchievementList(AchievementCallback callback) {
    callback->Process(PlatformAchievementUnsupported());
}

void PlatformComms::ReportAchievementProgress(Text, int, int, float, AchievementCallback) {
    platformLog.Error("Achievements currently not supported");
}

void PlatformComms::ResetAchievements(AchievementCallback) {
    platformLog.Error("Achievements currently not supported");
}

void PlatformComms::AchievementPluginResponse(Text response) {
    platformLog.Error("Received response from achievement plugin on null platform comms? Response: ", response);
}

}  // namespace qd
