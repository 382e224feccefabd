#include "Game/UIControllers/Common/Visitors.h"
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/DeafAtFirst.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// Seconds that the hand must rest, and in which a visitor is still on its way.
constexpr double LEAST_REST = 1, MOST_REST = 8, APART = 2;

// What each kind waits for besides: seconds since a script, a battle and the loading screen.
static constexpr struct {
    bool OnlyInBase;
    float AfterScript, AfterBattle, AfterLoading;
} MOMENTS[] = {
    {false, -1, 0, 0},  // ALARM
    {true, -1, 3, 0},   // REWARD
    {false, -1, 3, 0},  // SPEECH: its own script runs
    {true, 0, 3, 0},    // NEWS
    {true, 5, 30, 5},   // OFFER
    {true, 5, 30, 5},   // QUESTION
};

Visitors::Visitors() {
    sCurrent = this;
    UIManager::Inst().OnDialogTagLoaded.Add<&Visitors::ResponseOnDialog>(this);
}

void Visitors::Announce(Visit visit) {
    const Ref<Visitors> visitors = sCurrent.Hold();
    if (!visitors || visitors->IsDisposed()) return;
    std::vector<Waiting>& waiting = visitors->mWaiting;
    std::erase_if(waiting, [&](const Waiting& other) { return other.Id == visit.Id; });
    const double from = TimeManager::GetTimeSeconds() + visit.After;
    waiting.insert(std::ranges::upper_bound(waiting, visit.What, {}, &Visit::What), {std::move(visit), from});
}

// ---- When ----

static bool IsMenuOpen() {
    static const ContextPath PATH("contextMenu.isVisible");
    return Context::Root().GetValueOrElse(PATH, 0) == 1;
}

// Somebody waits to be tapped away.
static bool IsSpeaking() {
    static const ContextPath PATH("dialog.tut.enableBtn");
    return doors::RootView::RanScriptWithin(0) && Context::Root().GetValueOrElse(PATH, 0) == 1;
}

// Who has just closed something is between two works, and who reads a menu isn't. Words want to be read: a hasty hand
// would tap them away.
bool Visitors::HasRested(Kind kind) const {
    constexpr double BETWEEN = 1.5, READING = 3;  // seconds
    const bool isToBeRead = kind == Kind::SPEECH || kind == Kind::QUESTION;
    double rest = isToBeRead ? 2 * mRest : mRest;
    if (IsMenuOpen()) rest = std::max(rest, READING);
    else if (!isToBeRead && TimeManager::GetTimeSeconds() < mClosedAt + BETWEEN) rest /= 2;
    return Input::Shared().Touches().empty() && InputManager::Inst().IdleTime() >= rest;
}

bool Visitors::MayCome(const Waiting& visit) const {
    const double now = TimeManager::GetTimeSeconds();
    if (now < visit.From || now < mCameAt + APART || !HasRested(visit.What) || doors::Hud::IsLoadingScreenActive()
        || doors::Views::ChangeViewPending() || KindOf(doors::RootView::CurrentViewType()).Display != DisplayMode::HOME)
        return false;
    if (visit.What == Kind::ALARM) return true;  // over dialogs, too
    const auto& moment = MOMENTS[static_cast<size_t>(visit.What)];
    return !UIManager::Inst().IsGameCovered() && !IsSpeaking() && !doors::RootView::BaseInCombat()
        && !doors::RootView::Combat() && (!moment.OnlyInBase || doors::RootView::IsInBase())
        && (moment.AfterScript < 0 || !doors::RootView::RanScriptWithin(moment.AfterScript))
        && (moment.AfterBattle <= 0 || !doors::RootView::FoughtWithin(moment.AfterBattle))
        && (moment.AfterLoading <= 0 || doors::Hud::TimeSinceLoadingScreenDisabled() >= moment.AfterLoading)
        && (visit.What != Kind::QUESTION || !mHasLost);
}

void Visitors::Update(float) {
    const UIManager& dialogs = UIManager::Inst();
    const double now = TimeManager::GetTimeSeconds();
    const bool isBusy = dialogs.IsFullScreenDialogOpen() || IsMenuOpen();
    if (std::exchange(mIsBusy, isBusy) && !isBusy) mClosedAt = now;
    if (mGuest && now > mCameAt + APART) mGuest.reset(), mRest = LEAST_REST;
    // a battle has torn it away before it could be read
    if (mGuest && mGuest->What != Kind::ALARM && doors::Views::ChangeViewPending())
        Announce(*std::exchange(mGuest, std::nullopt));
    // what the player gets is a success again
    if (const IToastDialog* toast = dialogs.CurrentToast();
        toast && toast->WasSeen() && toast->DialogTag != "BattleToast")
        mHasLost = false;
    if (mWaiting.empty()) return;
    const auto next = std::ranges::find_if(mWaiting, [&](const Waiting& visit) { return MayCome(visit); });
    if (next == mWaiting.end()) return;
    const Waiting visit = *next;
    mWaiting.erase(next);
    TellOfOthers();
    Open(visit);
}

void Visitors::ResponseOnBattle(BattleResultDescr& report) {
    mHasLost = report.GetBattleResultOutcomeDisplay().Outcome == BattleResultOutcome::Loss;
}

// ---- Who ----

void Visitors::Open(const Waiting& visit) {
    log.Info("Comes by itself: ", visit.Id);
    mCameAt = TimeManager::GetTimeSeconds();
    mGuest = visit;
    if (const Ref<Call> open = visit.Open) open->Process();
}

void Visitors::TellOfOthers() {
    for (const Waiting& visit : mWaiting)
        if (!visit.Notice.empty())
            HUDNotificationManager::Tell({.NoteType = "Visitor." + visit.Id,
                .ScriptId = visit.Id,
                .Message = Context::Root().Process(visit.Notice),
                .Priority = 20 + static_cast<int>(visit.What),
                .OnClick = visit.Open,
                .AutoDismiss = false,
                .TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds())});
    std::erase_if(mWaiting, [](const Waiting& visit) { return !visit.Notice.empty(); });
}

// ---- How ----

// The next dialog is the visitor's, unless the player has done something meanwhile.
void Visitors::ResponseOnDialog(std::string_view tag) {
    const UIManager& dialogs = UIManager::Inst();
    const DialogPackage* package = dialogs.GetDialogPackageWithTag(tag);
    if (!mGuest || !package || !package->Dialog() || dialogs.GetCurrentVisibleFullscreenDialogTag() != tag
        || InputManager::Inst().IdleTime() < TimeManager::GetTimeSeconds() - mCameAt)
        return;
    package->Dialog()->Object().GetOrAdd<DeafAtFirst>().StepAside = Call::Make<&Visitors::StepAside>(
        this, std::string(tag));
}

void Visitors::StepAside(std::string_view tag) {
    if (!mGuest) return;
    log.Info("Steps aside: ", mGuest->Id);
    mRest = std::min(2 * mRest, MOST_REST);
    Visit visit = *std::exchange(mGuest, std::nullopt);
    visit.After = 0;
    UIManager::Inst().CloseDialogWithTag(tag);
    Announce(std::move(visit));
}

}  // namespace qd
