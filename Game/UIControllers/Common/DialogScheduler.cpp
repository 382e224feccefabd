#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/DeafAtFirst.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

// Seconds: the shortest and longest time without a touch that visitors wait for, and the time between two visitors,
// after which a dialog counts as read.
constexpr double LEAST_REST = 1, MOST_REST = 8, APART = 2;
constexpr double FAR_AWAY = 6;  // seconds after which even a slow server has sent a speech
constexpr double BETWEEN_QUESTIONS = 5 * 60;
constexpr double LOOT = 2;  // seconds after a battle until its rewards are shown

// What each kind also waits for: seconds since the last script, battle, loading screen and visitor.
static constexpr struct {
    bool OnlyInBase;
    float AfterScript, AfterBattle, AfterLoading, AfterVisitor;
} MOMENTS[] = {
    {false, -1, 0, 0, 0},  // ALARM
    {false, -1, 0, 0, 0},  // RESULT
    {true, -1, 3, 0, 0},   // REWARD
    {false, -1, 3, 0, 0},  // SPEECH: doesn't wait for scripts, as its own script is running
    {true, 0, 3, 0, 0},    // NEWS
    {true, 5, 30, 5, 30},  // OFFER
    {true, 5, 30, 5, 30},  // QUESTION: not right after a battle, such as a raid
};

DialogScheduler::DialogScheduler() {
    sCurrent = this;
    doors::DialogScheduler::Schedule.SetFunction<&DialogScheduler::Schedule>();
    UIManager::Inst().OnDialogTagLoaded.Add<&DialogScheduler::ResponseOnDialog>(this);
    Pointer::Shared().OnBeforePress.Add<&DialogScheduler::ResponseBeforePress>(this);
    doors::Popups::ShowUnreadOutcomes();
}

void DialogScheduler::Schedule(ScheduledDialog visit) {
    const Ref<DialogScheduler> visitors = sCurrent.Hold();
    if (!visitors || visitors->IsDisposed()) return;
    std::vector<Waiting>& waiting = visitors->mWaiting;
    std::erase_if(waiting, [&](const Waiting& other) { return other.Id == visit.Id; });
    const double from = TimeManager::GetTimeSeconds() + visit.After;
    waiting.insert(std::ranges::upper_bound(waiting, visit.What, {}, &ScheduledDialog::What), {std::move(visit), from});
}

void DialogScheduler::Cancel(std::string_view id) {
    if (const Ref<DialogScheduler> visitors = sCurrent.Hold())
        std::erase_if(visitors->mWaiting, [&](const Waiting& visit) { return visit.Id == id; });
}

// ---- When a visitor may be shown ----

// Whether a person of a lesson speaks to the player and waits for a tap.
static bool IsSpeaking() {
    static const ContextPath PATH("dialog.tut.enableBtn");
    return doors::RootView::RanScriptWithin(0) && Context::Root().GetValueOrElse(PATH, 0) == 1;
}

// Whether the player has touched nothing for long enough. With an open menu they are about to do something, so all
// kinds wait longer. Speeches and questions also wait longer, as a hasty tap would close them unread. With the chat
// open, the player waits for a reply and not for an offer.
bool DialogScheduler::HasRested(const ScheduledDialog& visit) const {
    constexpr double ANSWER = 0.3, READING = 8;  // seconds
    const bool isToBeRead = visit.What == Kind::SPEECH || visit.What == Kind::QUESTION;
    double rest = isToBeRead ? 2 * mRest : mRest;
    if (doors::Hud::IsContextMenuOpen()) rest = std::max(rest, READING);
    else if (visit.IsAnswer) rest = ANSWER;
    else if (doors::Chat::IsOpen() && visit.What >= Kind::NEWS) rest = std::max(rest, READING);
    return Input::Shared().Touches().empty() && InputManager::Inst().IdleTime() >= rest;
}

// Whether the base is damaged: raiders may have come while the player was away.
static bool IsBaseHurt() { return FindInBase<ModuleController>(&BaseQueueAgent::IsDamagedOrRepairing); }

// Whether a reward is shown now, such as the loot of a battle. The player must read it first, as it isn't shown again.
static bool IsCoveringReward() {
    const IToastDialog* toast = UIManager::Inst().CurrentToast();
    return toast && toast->WasSeen();
}

bool DialogScheduler::MayCome(const Waiting& visit) const {
    const double now = TimeManager::GetTimeSeconds();
    if (now < visit.From || now < mCameAt + APART || !HasRested(visit) || doors::Hud::IsLoadingScreenActive()
        || doors::Views::ChangeViewPending() || KindOf(doors::RootView::CurrentViewType()).Display != DisplayMode::HOME)
        return false;
    if (visit.What == Kind::ALARM) return true;      // an alarm is shown in front of all dialogs
    if (doors::Maps::IsSeekingBase()) return false;  // the player is about to leave for the base that they look for
    if (mIsSpeakerComing && now < mCameAt + FAR_AWAY && doors::RootView::RanScriptWithin(0)) return false;
    const auto& moment = MOMENTS[static_cast<size_t>(visit.What)];
    const UIManager& dialogs = UIManager::Inst();
    const bool isCovered = visit.IsAnswer ? dialogs.IsFullScreenDialogOpen() : dialogs.IsGameCovered();
    // false for a press from before the last battle
    const bool answersLastPress = visit.IsAnswer && visit.From > mBattleSeenAt;
    const bool isLootOpening = visit.IsAnswer && !answersLastPress
        && (now < mBattleSeenAt + LOOT || doors::Hud::TimeSinceLoadingScreenDisabled() < LOOT);
    return !isCovered && !isLootOpening && !IsSpeaking() && (answersLastPress || !IsCoveringReward())
        && !doors::RootView::BaseInCombat() && !doors::RootView::IsRaidAnnounced() && !doors::RootView::Combat()
        && (!moment.OnlyInBase || visit.IsAnswer || doors::RootView::IsInBase())
        && (moment.AfterScript < 0 || !doors::RootView::RanScriptWithin(moment.AfterScript))
        && (moment.AfterBattle <= 0
            || (now >= mBattleSeenAt + moment.AfterBattle && !doors::RootView::FoughtWithin(moment.AfterBattle)))
        && now >= mCameAt + moment.AfterVisitor
        && (moment.AfterLoading <= 0 || doors::Hud::TimeSinceLoadingScreenDisabled() >= moment.AfterLoading)
        && (visit.What != Kind::QUESTION || (now >= mAskedAt + BETWEEN_QUESTIONS && !mHasLost && !IsBaseHurt()));
}

void DialogScheduler::Update(float) {
    FollowGuest();
    // `FoughtWithin` doesn't count raids, nor battles of fleets that no longer exist.
    if (doors::RootView::Combat() || doors::RootView::BaseInCombat()) mBattleSeenAt = TimeManager::GetTimeSeconds();
    // After a reward, which is a success, questions may be asked again.
    if (const IToastDialog* toast = UIManager::Inst().CurrentToast();
        toast && toast->WasSeen() && toast->DialogTag != "BattleToast")
        mHasLost = false;
    std::erase_if(mWaiting, [](const Waiting& visit) { return visit.Open->IsCallbackTargetDisposed(); });
    const auto next = std::ranges::find_if(mWaiting, [&](const Waiting& visit) { return MayCome(visit); });
    if (next == mWaiting.end()) return;
    const Waiting visit = *next;
    mWaiting.erase(next);
    if (Open(visit)) TellOfOthers();
}

void DialogScheduler::ResponseOnBattle(BattleResultDescr& report) {
    mHasLost = report.GetBattleResultOutcomeDisplay().Outcome == BattleResultOutcome::Loss;
}

// ---- Showing a visitor ----

// Shows a visitor. False if there was nothing left to show, so that the next one needn't wait.
bool DialogScheduler::Open(const Waiting& visit) {
    const UIManager& dialogs = UIManager::Inst();
    const std::string before = dialogs.GetCurrentVisibleFullscreenDialogTag();
    visit.Open->Process();
    const std::string tag = dialogs.GetCurrentVisibleFullscreenDialogTag();
    const bool hasDialog = !tag.empty() && tag != before;
    if (!hasDialog && visit.What != Kind::SPEECH && !doors::Views::ChangeViewPending()
        && !doors::Hud::IsLoadingScreenActive())
        return false;
    log.Info("Comes by itself: ", visit.Id);
    mCameAt = TimeManager::GetTimeSeconds();
    mIsSpeakerComing = visit.What == Kind::SPEECH;
    mGuest.reset();
    if (!hasDialog) return true;
    mGuest = {visit, tag};
    if (dialogs.GetDialogPackageWithTag(tag)->HasBeenLoaded()) ResponseOnDialog(tag);
    return true;
}

void DialogScheduler::TellOfOthers() {
    for (const Waiting& visit : mWaiting)
        if (!visit.Notice.empty())
            HUDNotificationManager::Tell({.NoteType = "Visitor." + visit.Id,
                .ScriptId = visit.Id,
                .Message = Context::Root().Process(visit.Notice),
                .Priority = 20 + static_cast<int>(visit.What),
                .OnClick = visit.Open,
                .AutoDismiss = false});
    std::erase_if(mWaiting, [](const Waiting& visit) { return !visit.Notice.empty(); });
}

// ---- Whether the player has read the dialog ----

void DialogScheduler::ResponseOnDialog(std::string_view tag) {
    const DialogPackage* package = UIManager::Inst().GetDialogPackageWithTag(tag);
    if (!mGuest || mGuest->Dialog != tag || !package || !package->Dialog()) return;
    mGuest->SeenAt = TimeManager::GetTimeSeconds();
    package->Dialog()->Object().GetOrAdd<DeafAtFirst>();  // also ignores keys that are pressed in the first moment
}

// True if the dialog was visible for long enough, or if the player has pressed something since it became visible.
bool DialogScheduler::WasRead() const {
    const double seen = mGuest->SeenAt > 0 ? TimeManager::GetTimeSeconds() - mGuest->SeenAt : 0;
    return seen > APART || InputManager::Inst().IdleTime() < seen - MisclickGuard::Times::GRACE;
}

void DialogScheduler::FollowGuest() {
    if (!mGuest) return;
    if (!WasRead() && doors::Views::ChangeViewPending()) return StepAside();
    if (WasRead()) {
        mRest = LEAST_REST;
        if (mGuest->What == Kind::QUESTION) mAskedAt = TimeManager::GetTimeSeconds();
    } else if (UIManager::Inst().DialogPackageWithTagExists(mGuest->Dialog)) return;
    mGuest.reset();
}

void DialogScheduler::ResponseBeforePress() {
    if (!mGuest
        || (mGuest->SeenAt > 0 && TimeManager::GetTimeSeconds() >= mGuest->SeenAt + MisclickGuard::Times::GRACE))
        return;
    mRest = std::min(2 * mRest, MOST_REST);
    StepAside();
}

void DialogScheduler::StepAside() {
    const Guest guest = *std::exchange(mGuest, std::nullopt);
    log.Info("Steps aside: ", guest.Id);
    UIManager::Inst().CloseDialogWithTag(guest.Dialog);
    ScheduledDialog again = guest;
    again.After = 0;
    again.IsAnswer = false;
    Schedule(std::move(again));
}

}  // namespace qd
