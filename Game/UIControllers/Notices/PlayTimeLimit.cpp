#include "Game/UIControllers/Notices/PlayTimeLimit.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"

namespace qd {

static constexpr std::string_view NOTICE = "aa";

PlayTimeLimit::PlayTimeLimit(BaseController& base) {
    base.OnAntiAddictionKickScheduled.Add<&PlayTimeLimit::ResponseOnKickScheduled>(this);
}

void PlayTimeLimit::EndTimers() {
    for (RunningTimer* timer : {&mCountdown, &mNextReminder, &mExplanation}) *timer = nullptr;
}

static RunningTimer StartTimer(int64_t milliseconds, Ref<Call> onEnd) {
    auto timer = New<ProgressProcess>();
    timer->Init(std::move(onEnd), static_cast<double>(milliseconds) / 1000, 0,
        Context::Root().Get("dialog.antiaddiction.timer"));
    return timer;
}

void PlayTimeLimit::ResponseOnKickScheduled(
    int64_t untilKick, int64_t untilNotice, int64_t betweenNotices, int64_t longestPlay) {
    constexpr int64_t YEAR = int64_t{365} * 24 * 3600 * 1000;
    for (int64_t* time : {&untilKick, &untilNotice, &betweenNotices, &longestPlay})
        *time = std::clamp<int64_t>(*time, 0, YEAR);
    EndTimers();
    HUDNotificationManager::EndNotices(NOTICE);
    if (untilNotice < 1) return CountDown(untilKick, betweenNotices, longestPlay);
    mCountdown = StartTimer(
        untilNotice, Call::Make<&PlayTimeLimit::CountDown>(this, untilKick - untilNotice, betweenNotices, longestPlay));
}

void PlayTimeLimit::CountDown(int64_t untilKick, int64_t betweenNotices, int64_t longestPlay) {
    EndTimers();
    if (untilKick <= 0) return;
    mCountdown = StartTimer(untilKick, nullptr);  // at the end of this time the server ends the session
    Remind(untilKick, betweenNotices, longestPlay);
}

// Shows a reminder now, and then each time when the remaining time is a multiple of `betweenNotices`.
void PlayTimeLimit::Remind(int64_t untilKick, int64_t betweenNotices, int64_t longestPlay) {
    mNextReminder = nullptr;
    if (untilKick <= 0) return;
    Context::Root().SetItem("dialog.antiaddiction.played", static_cast<float>(longestPlay - untilKick) / 1000);
    int64_t wait = betweenNotices > 0 ? untilKick % betweenNotices : untilKick;
    if (wait == 0) wait = betweenNotices;
    mNextReminder = New<ScheduledCall>(
        Call::Make<&PlayTimeLimit::Remind>(this, untilKick - wait, betweenNotices, longestPlay),
        static_cast<double>(wait) / 1000);

    HUDNotificationManager::Notify({.NoteType = std::string(NOTICE),
        .Priority = 0,
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .AlwaysShows = true,
        .Template = "GameAssets/UI/Desktop/AntiAddiction/AntiAddictionNotif.template"});
    Explain();
}

void PlayTimeLimit::Explain() {
    mExplanation = nullptr;
    if (!doors::Hud::IsLoadingScreenActive()) {
        doors::Popups::Add({.Tag = "aadcs"}, doors::Popups::Force::NO);
        return;
    }
    // Another view is being loaded, which would close a popup. So this function is called again in a second.
    mExplanation = New<ScheduledCall>(Call::Make<&PlayTimeLimit::Explain>(this), 1);
}

}  // namespace qd
