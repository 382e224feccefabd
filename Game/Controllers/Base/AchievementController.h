#pragma once
#include "Game/Accounts/PlatformComms.h"
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// Tells the platform's games service what the base server says of the player's achievements: which there are, and when
// they advance, only the server knows. Its node in the data tree says whether that works, as "enabled". Main thread.
class AchievementController : public BaseObjectController {
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_ACHIEVEMENTS_ENABLED = "enabled";
    static constexpr double RESEND_TIMER = 2, LIST_RETRY_TIMER = 2;  // seconds
    static constexpr int MAX_RESEND = 2, MAX_LIST_RETRY = 2;         // after the first time

    void Init() override;
    void OnInitialBaseDataLoaded() override;  // asks for the list, once
    // True for a line of progress, "v,12,ac,NAME,CURRENT,MAXIMUM", whatever comes of it.
    bool DispatchEvent(Tokens tokens) override;
    void ResetAchievements();  // forgets all and begins anew
private:
    struct ReRequestData {
        std::string Id;
        int Count;  // how often it was sent again
        RunningTimer Timer;
    };
    void RequestList();
    void OnRetryAchievementList();
    void OnPlatformAchievementListResult(const PlatformAchievementResult& result);
    void Report(const PlatformAchievementDescr& progress);
    void OnPlatformUpdateResponse(const PlatformAchievementResult& result, Text id);
    void OnResendTimer(Text id);
    int RemovePendingRetry(Text id);  // its count, or -1
    std::string AchievementIdToPlatformId(Text name) const;
    PlatformAchievementDescr* Find(Text id);

    bool mStartedLoadingAchievements = false;
    // What the platform's service knows, once it has said so.
    std::optional<std::vector<PlatformAchievementDescr>> mPlatformAchievements;
    std::vector<ReRequestData> mPendingRepostData;
    RunningTimer mPendingRequestList;
    int mListRetryCount = 0;
};

}  // namespace qd
