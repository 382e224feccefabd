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
#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

// All times are in seconds. A dialog opens once the player has touched nothing for `MIN_IDLE`. This time doubles up to
// `MAX_IDLE` when presses hit dialogs that have just appeared. `MIN_GAP` is the least time between two dialogs.
constexpr double MIN_IDLE = 1, MAX_IDLE = 8, MIN_GAP = 2;
// how many seconds other dialogs wait for a speech whose text the server hasn't sent yet
constexpr double SPEECH_TIMEOUT = 6;
constexpr double BETWEEN_QUESTIONS = 5 * 60;
constexpr double LOOT = 2;  // seconds after a battle until its rewards are shown

// Whether a dialog opens only in the base, and how many seconds must have passed since the end of the last script,
// battle, loading screen and scheduled dialog. With -1 it doesn't wait.
static constexpr struct {
    bool OnlyInBase;
    float AfterScript, AfterBattle, AfterLoading, AfterDialog;
} CONDITIONS[] = {
    {false, -1, 0, 0, 0},  // ALARM
    {false, -1, 0, 0, 0},  // RESULT
    {true, -1, 3, 0, 0},   // REWARD
    {false, -1, 3, 0, 0},  // SPEECH: doesn't wait for scripts, since a speech is part of one
    {true, 0, 3, 0, 0},    // NEWS
    {true, 5, 30, 5, 30},  // OFFER
    {true, 5, 30, 5, 30},  // QUESTION
};

DialogScheduler::DialogScheduler() {
    sCurrent = this;
    doors::DialogScheduler::Schedule.SetFunction<&DialogScheduler::Schedule>();
    UIManager::Inst().OnDialogTagLoaded.Add<&DialogScheduler::ResponseOnDialog>(this);
    Pointer::Shared().OnBeforePress.Add<&DialogScheduler::ResponseBeforePress>(this);
    doors::Popups::ShowUnreadOutcomes();
}

void DialogScheduler::Schedule(ScheduledDialog dialog) {
    const Ref<DialogScheduler> scheduler = sCurrent.Hold();
    if (!scheduler || scheduler->IsDisposed()) return;
    std::vector<Waiting>& waiting = scheduler->mWaiting;
    std::erase_if(waiting, [&](const Waiting& other) { return other.Id == dialog.Id; });
    const double from = TimeManager::GetTimeSeconds() + dialog.After;
    waiting.insert(
        std::ranges::upper_bound(waiting, dialog.What, {}, &ScheduledDialog::What), {std::move(dialog), from});
}

void DialogScheduler::Cancel(std::string_view id) {
    if (const Ref<DialogScheduler> scheduler = sCurrent.Hold())
        std::erase_if(scheduler->mWaiting, [&](const Waiting& dialog) { return dialog.Id == id; });
}

// ---- When a dialog may open ----

// Whether a character of the tutorial is speaking, and the player has to tap to go on.
static bool IsSpeaking() {
    static const ContextPath PATH("dialog.tut.enableBtn");
    return doors::RootView::RanScriptWithin(0) && Context::Root().GetValueOrElse(PATH, 0) == 1;
}

// Whether the player has touched nothing for long enough. Speeches and questions wait longer, since a hasty tap would
// close them unread. All kinds of dialogs wait longer while a menu is open.
bool DialogScheduler::IsPlayerIdle(const ScheduledDialog& dialog) const {
    // Seconds without a touch. `ANSWER` is for a dialog that the player has asked for, and `READING` is for an open
    // menu or chat.
    constexpr double ANSWER = 0.3, READING = 8;
    const bool isToBeRead = dialog.What == Kind::SPEECH || dialog.What == Kind::QUESTION;
    double idle = isToBeRead ? 2 * mIdleTime : mIdleTime;
    if (doors::Hud::IsContextMenuOpen()) idle = std::max(idle, READING);
    else if (dialog.IsAnswer) idle = ANSWER;
    else if (doors::Chat::IsOpen() && dialog.What >= Kind::NEWS) idle = std::max(idle, READING);
    return Input::Shared().Touches().empty() && InputManager::Inst().IdleTime() >= idle;
}

static bool IsBaseHurt() { return FindInBase<ModuleController>(&BaseQueueAgent::IsDamagedOrRepairing); }

// A reward, such as the loot of a battle, isn't shown again. So the player must be able to read it before a dialog
// covers it.
static bool IsRewardVisible() {
    const IToastDialog* toast = UIManager::Inst().CurrentToast();
    return toast && toast->WasSeen();
}

bool DialogScheduler::MayOpen(const Waiting& dialog) const {
    const double now = TimeManager::GetTimeSeconds();
    if (now < dialog.From || now < mOpenedAt + MIN_GAP || !IsPlayerIdle(dialog) || doors::Hud::IsLoadingScreenActive()
        || doors::Views::ChangeViewPending() || KindOf(doors::RootView::CurrentViewType()).Display != DisplayMode::HOME)
        return false;
    if (dialog.What == Kind::ALARM) return true;
    // the player has asked for another base, and its map is about to open
    if (doors::Maps::IsSeekingBase()) return false;
    if (mIsSpeechLoading && now < mOpenedAt + SPEECH_TIMEOUT && doors::RootView::RanScriptWithin(0)) return false;
    const auto& conditions = CONDITIONS[static_cast<size_t>(dialog.What)];
    const UIManager& dialogs = UIManager::Inst();
    const bool isCovered = dialog.IsAnswer ? dialogs.IsFullScreenDialogOpen() : dialogs.IsGameCovered();
    const bool answersLastPress = dialog.IsAnswer && dialog.From > mBattleSeenAt;
    const bool isLootOpening = dialog.IsAnswer && !answersLastPress
        && (now < mBattleSeenAt + LOOT || doors::Hud::TimeSinceLoadingScreenDisabled() < LOOT);
    return !isCovered && !isLootOpening && !IsSpeaking() && (answersLastPress || !IsRewardVisible())
        && !doors::RootView::BaseInCombat() && !doors::RootView::IsRaidAnnounced() && !doors::RootView::Combat()
        && (!conditions.OnlyInBase || dialog.IsAnswer || doors::RootView::IsInBase())
        && (conditions.AfterScript < 0 || !doors::RootView::RanScriptWithin(conditions.AfterScript))
        && (conditions.AfterBattle <= 0
            || (now >= mBattleSeenAt + conditions.AfterBattle
                && !doors::RootView::FoughtWithin(conditions.AfterBattle)))
        && now >= mOpenedAt + conditions.AfterDialog
        && (conditions.AfterLoading <= 0 || doors::Hud::TimeSinceLoadingScreenDisabled() >= conditions.AfterLoading)
        && (dialog.What != Kind::QUESTION || (now >= mAskedAt + BETWEEN_QUESTIONS && !mHasLostBattle && !IsBaseHurt()));
}

void DialogScheduler::Update(float) {
    TrackUnread();
    // `FoughtWithin` doesn't know about attacks on the base, or about fleets that were lost in their battle.
    if (doors::RootView::Combat() || doors::RootView::BaseInCombat()) mBattleSeenAt = TimeManager::GetTimeSeconds();
    // After a lost battle, the player is asked no questions until they have got a reward.
    if (const IToastDialog* toast = UIManager::Inst().CurrentToast();
        toast && toast->WasSeen() && toast->DialogTag != "BattleToast")
        mHasLostBattle = false;
    std::erase_if(mWaiting, [](const Waiting& dialog) { return dialog.Open->IsCallbackTargetDisposed(); });
    const auto next = std::ranges::find_if(mWaiting, [&](const Waiting& dialog) { return MayOpen(dialog); });
    if (next == mWaiting.end()) return;
    const Waiting dialog = *next;
    mWaiting.erase(next);
    if (Open(dialog)) ShowOthersAsNotices();
}

void DialogScheduler::ResponseOnBattle(BattleResultDescr& report) {
    mHasLostBattle = report.GetBattleResultOutcomeDisplay().Outcome == BattleResultOutcome::Loss;
}

// ---- Opening a dialog ----

// Returns false if there was nothing left to show. Then the next dialog doesn't have to wait.
bool DialogScheduler::Open(const Waiting& dialog) {
    const UIManager& dialogs = UIManager::Inst();
    const std::string before = dialogs.GetCurrentVisibleFullscreenDialogTag();
    dialog.Open->Process();
    const std::string tag = dialogs.GetCurrentVisibleFullscreenDialogTag();
    const bool hasDialog = !tag.empty() && tag != before;
    if (!hasDialog && dialog.What != Kind::SPEECH && !doors::Views::ChangeViewPending()
        && !doors::Hud::IsLoadingScreenActive())
        return false;
    log.Info("Opens by itself: ", dialog.Id);
    mOpenedAt = TimeManager::GetTimeSeconds();
    mIsSpeechLoading = dialog.What == Kind::SPEECH;
    mUnread.reset();
    if (!hasDialog) return true;
    mUnread = {dialog, tag};
    if (dialogs.GetDialogPackageWithTag(tag)->HasBeenLoaded()) ResponseOnDialog(tag);
    return true;
}

void DialogScheduler::ShowOthersAsNotices() {
    for (const Waiting& dialog : mWaiting)
        if (!dialog.Notice.empty())
            HUDNotificationManager::Notify({.NoteType = "Dialog." + dialog.Id,
                .ScriptId = dialog.Id,
                .Message = Context::Root().Process(dialog.Notice),
                .Priority = NoticeInit::WAITING,
                .OnClick = dialog.Open,
                .AutoDismiss = false});
    std::erase_if(mWaiting, [](const Waiting& dialog) { return !dialog.Notice.empty(); });
}

// ---- Whether the player has read the dialog ----

void DialogScheduler::ResponseOnDialog(std::string_view tag) {
    const DialogPackage* package = UIManager::Inst().GetDialogPackageWithTag(tag);
    if (!mUnread || mUnread->Dialog != tag || !package || !package->Dialog()) return;
    mUnread->SeenAt = TimeManager::GetTimeSeconds();
    // for a moment the dialog ignores touches and keys that weren't meant for it
    package->Dialog()->Object().GetOrAdd<InputGracePeriod>();
}

bool DialogScheduler::WasRead() const {
    const double seen = mUnread->SeenAt > 0 ? TimeManager::GetTimeSeconds() - mUnread->SeenAt : 0;
    return seen > MIN_GAP || InputManager::Inst().IdleTime() < seen - MisclickGuard::Times::GRACE;
}

void DialogScheduler::TrackUnread() {
    if (!mUnread) return;
    if (!WasRead() && doors::Views::ChangeViewPending()) return Postpone();
    if (WasRead()) {
        mIdleTime = MIN_IDLE;
        if (mUnread->What == Kind::QUESTION) mAskedAt = TimeManager::GetTimeSeconds();
    } else if (UIManager::Inst().DialogPackageWithTagExists(mUnread->Dialog)) return;
    mUnread.reset();
}

void DialogScheduler::ResponseBeforePress() {
    if (!mUnread
        || (mUnread->SeenAt > 0 && TimeManager::GetTimeSeconds() >= mUnread->SeenAt + MisclickGuard::Times::GRACE))
        return;
    mIdleTime = std::min(2 * mIdleTime, MAX_IDLE);
    Postpone();
}

void DialogScheduler::Postpone() {
    const UnreadDialog unread = *std::exchange(mUnread, std::nullopt);
    log.Info("Opens again later: ", unread.Id);
    UIManager::Inst().CloseDialogWithTag(unread.Dialog);
    ScheduledDialog again = unread;
    again.After = 0;
    again.IsAnswer = false;
    Schedule(std::move(again));
}

}  // namespace qd
