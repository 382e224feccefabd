#include "Game/Controllers/Base/AchievementController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/Accounts.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"

namespace qd {

static constexpr Logger achievementLog = Log::GetLoggerForClass<AchievementController>();

void AchievementController::Init() {
    BaseObjectController::Init();
    Node().SetItem(CONTEXT_ACHIEVEMENTS_ENABLED, 0);
}

void AchievementController::ResetAchievements() {
    mPlatformAchievements.reset();
    mListRetryCount = 0;
    mPendingRequestList = nullptr;
    mPendingRepostData.clear();
    mStartedLoadingAchievements = false;
    Node().SetItem(CONTEXT_ACHIEVEMENTS_ENABLED, 0);
    OnInitialBaseDataLoaded();
}

std::string AchievementController::AchievementIdToPlatformId(Text name) const {
    return doors::Accounts::PlatformComms()->AppendGameAndEnvToAchievements()
        ? "qd_" + Config::Inst().BUILD_ENV + "_" + std::string(name)
        : std::string(name);
}

PlatformAchievementDescr* AchievementController::Find(Text id) {
    if (!mPlatformAchievements) return nullptr;
    const auto found = std::ranges::find(*mPlatformAchievements, id, &PlatformAchievementDescr::id);
    return found == mPlatformAchievements->end() ? nullptr : &*found;
}

// ---- The list ----

void AchievementController::OnInitialBaseDataLoaded() {
    if (std::exchange(mStartedLoadingAchievements, true)) return;
    achievementLog.Info("Requesting platform achievements");
    RequestList();
}

void AchievementController::RequestList() {
    doors::Accounts::PlatformComms()->RequestPlatformAchievementList(
        CallWith<const PlatformAchievementResult&>::Make<&AchievementController::OnPlatformAchievementListResult>(
            this));
}

void AchievementController::OnPlatformAchievementListResult(const PlatformAchievementResult& result) {
    static constexpr Text REPORT = "ERROR.AchievementController.AchievementListResp";
    if (std::holds_alternative<PlatformAchievementUnsupported>(result))
        return achievementLog.Info("Platform achievements unsupported, disabling achivement controller");
    const auto* list = std::get_if<PlatformAchievementListResponseDescr>(&result);
    if (!list) return achievementLog.Remote(REPORT, "Platform achievement list result is an unexpected type");
    if (list->needsRetry) {
        if (mPendingRequestList) return;
        if (++mListRetryCount > MAX_LIST_RETRY)
            return achievementLog.Error(
                "Unable to get achievements. Requested achievement list ", mListRetryCount, " times.");
        achievementLog.Info("Platform achievements need retry");
        mPendingRequestList = New<ScheduledCall>(
            Call::Make<&AchievementController::OnRetryAchievementList>(this), LIST_RETRY_TIMER);
        return;
    }
    if (!list->error.empty())
        return achievementLog.Remote(
            REPORT, "Failed to request achievement list, plugin returned error: ", list->error);
    mPlatformAchievements = list->achievements;
    achievementLog.Info("Successfully loaded achievements, requesting for base info for platform: ", list->platform);
    Comms()->RequestPlatformAchievements(Id());
    Node().SetItem(CONTEXT_ACHIEVEMENTS_ENABLED, 1);
}

void AchievementController::OnRetryAchievementList() {
    mPendingRequestList = nullptr;
    RequestList();
}

// ---- Progress ----

const LineTable<AchievementController> AchievementController::EVENTS(
    {
        // how far the player has come in an achievement
        {decltype(EVENTS)::On<&AchievementController::ResponseOnProgress>(EVT_ACHIEVEMENT_PROGRESS)},
    },
    2);

void AchievementController::ResponseOnProgress(LineSubject, Text name, int current, int maximum) {
    if (!mPlatformAchievements)
        return achievementLog.Error("Receiving progress events before achivement system has initialised");
    if (current < 1) return achievementLog.Info("Ignoring achivement update request for 0 count achievement");
    const std::string id = AchievementIdToPlatformId(name);
    DebugUtils::Assert(maximum > 0, id, "Maximum value (", maximum, ") must be greater than 0");
    DebugUtils::Assert(
        maximum >= current, id, "Current value (", current, ") must be greater than or equal to max (", maximum, ")");

    PlatformAchievementDescr progress;
    progress.id = id;
    progress.percentComplete = static_cast<float>(current) / static_cast<float>(maximum) * 100;
    progress.cur = current;
    progress.max = maximum;
    RemovePendingRetry(id);
    PlatformAchievementDescr* known = Find(id);
    const bool advances = !known
        || (known->max == 0 ? known->percentComplete < progress.percentComplete : known->cur < current);
    if (!advances) return achievementLog.Info("Achievement progress is the same or less, no update necessary");
    if (known) *known = progress;
    else mPlatformAchievements->push_back(progress);
    Report(progress);
}

void AchievementController::Report(const PlatformAchievementDescr& progress) {
    doors::Accounts::PlatformComms()->ReportAchievementProgress(progress.id, progress.cur, progress.max,
        progress.percentComplete,
        CallWith<const PlatformAchievementResult&>::Make<&AchievementController::OnPlatformUpdateResponse>(
            this, progress.id));
}

void AchievementController::OnPlatformUpdateResponse(const PlatformAchievementResult& result, Text id) {
    static constexpr Text REPORT = "ERROR.AchievementController.PostResp";
    const int previous = RemovePendingRetry(id);
    if (std::holds_alternative<PlatformAchievementUnsupported>(result))
        return achievementLog.Remote(REPORT, "Request to update progress has resulted in unsupported command");
    const auto* posted = std::get_if<PlatformAchievementPostResultDescr>(&result);
    if (!posted) return achievementLog.Remote(REPORT, "Post request resulted in an unknown response type");
    if (!posted->error.empty()) achievementLog.Remote(REPORT, "Error posting achivement result: ", posted->error);
    if (!posted->needsRetry) return;
    if (previous >= MAX_RESEND)
        return achievementLog.Info("Dropping achievement request as we have reached maximum send calls");
    achievementLog.Info("Achievement needs to be updated at a later date. Id: ", id);
    mPendingRepostData.push_back({std::string(id), std::max(previous, 0) + 1,
        New<ScheduledCall>(Call::Make<&AchievementController::OnResendTimer>(this, id), RESEND_TIMER)});
}

void AchievementController::OnResendTimer(Text id) {
    if (const PlatformAchievementDescr* achievement = Find(id)) Report(PlatformAchievementDescr(*achievement));
}

int AchievementController::RemovePendingRetry(Text id) {
    const auto pending = std::ranges::find(mPendingRepostData, id, &ReRequestData::Id);
    if (pending == mPendingRepostData.end()) return -1;
    const int count = pending->Count;
    mPendingRepostData.erase(pending);
    return count;
}

}  // namespace qd
