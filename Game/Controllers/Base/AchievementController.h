#pragma once
#include "Game/Accounts/PlatformComms.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// The player's achievements. The base server sends which there are, and the player's progress. This class reports both
// to the platform's games service. Main thread.
class AchievementController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_ACHIEVEMENTS_ENABLED = "enabled", EVT_ACHIEVEMENT_PROGRESS = "ac";
    static constexpr double RESEND_TIMER = 2, LIST_RETRY_TIMER = 2;  // seconds
    // how often each request is repeated after the first attempt
    static constexpr int MAX_RESEND = 2, MAX_LIST_RETRY = 2;

    void Init() override;
    void OnInitialBaseDataLoaded() override;
    bool DispatchEvent(Tokens line) override { return EVENTS.Dispatch(*this, line); }
    void ResetAchievements();  // forgets all achievements, and asks for their list again
private:
    static const LineTable<AchievementController> EVENTS;
    void ResponseOnProgress(LineSubject, Text name, int current, int maximum);
    struct ReRequestData {
        std::string Id;
        int Count;  // how often the progress was sent again
        RunningTimer Timer;
    };
    void RequestList();
    void OnRetryAchievementList();
    void OnPlatformAchievementListResult(const PlatformAchievementResult& result);
    void Report(const PlatformAchievementDescr& progress);
    void OnPlatformUpdateResponse(const PlatformAchievementResult& result, Text id);
    void OnResendTimer(Text id);
    // returns how often the progress was sent again, or -1 if it doesn't have to be sent again
    int RemovePendingRetry(Text id);
    std::string AchievementIdToPlatformId(Text name) const;
    PlatformAchievementDescr* Find(Text id);

    bool mStartedLoadingAchievements = false;
    // The achievements that the platform's service knows. No value until the service has sent them.
    std::optional<std::vector<PlatformAchievementDescr>> mPlatformAchievements;
    std::vector<ReRequestData> mPendingRepostData;
    RunningTimer mPendingRequestList;
    int mListRetryCount = 0;
};

}  // namespace qd
