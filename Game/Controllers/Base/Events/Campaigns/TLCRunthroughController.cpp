#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

const LineTable<TLCRunthroughController> TLCRunthroughController::EVENTS(
    {
        // the player's fleet fights now; ADDRESS is SERVER#BATTLE|KEY, or BATTLE|KEY
        {decltype(EVENTS)::On<&TLCRunthroughController::ResponseOnBattle>("ticc")},
        // forgets the ships of the last battle
        {decltype(EVENTS)::On<&TLCRunthroughController::ForgetShips>("tlccf")},
        // forgets the rewards of the last battle
        {decltype(EVENTS)::On<&TLCRunthroughController::ForgetRewards>("tlccp")},
        // all values of the last battle were sent
        {decltype(EVENTS)::On<&TLCRunthroughController::ResponseOnResult>("tlcdr")},
    },
    2);

const PropertyTable<TLCRunthroughController> TLCRunthroughController::PROPERTIES{
    {decltype(PROPERTIES)::On<&TLCRunthroughController::ResponseOnTime>("remainingTime")},
    {decltype(PROPERTIES)::On<&TLCRunthroughController::ShowTarget>("targetIndex")},
    {decltype(PROPERTIES)::On<&TLCRunthroughController::ResponseOnRunning>("isRunning")},
    {decltype(PROPERTIES)::On<&TLCRunthroughController::ShowTarget>("tlcEvent")},
    {decltype(PROPERTIES)::On<&TLCRunthroughController::NoteBattle>("battleAddress")},
};

void TLCRunthroughController::Init() {
    TimedEncounter::Init();
    mTimer.Stop();
    doors::Views::OnViewSwitchComplete.Add<&TLCRunthroughController::TellOfResult>(this);
    doors::Views::OnViewSwitchComplete.Add<&TLCRunthroughController::JoinAfterFight>(this);
    UIManager::Inst().OnDialogTagLoaded.Add<&TLCRunthroughController::HandleOnDialogLoaded>(this);
    Comms()->TimeLimitedCampaignRequestPendingResult(Id());
}

bool TLCRunthroughController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || TimedEncounter::DispatchEvent(line);
}

void TLCRunthroughController::OnPropertySet(Text name, const Value& value) {
    TimedEncounter::OnPropertySet(name, value);
    if (!IsDisposed()) PROPERTIES.Dispatch(*this, name, value);
}

// ---- Battles of the run ----

static bool IsInFight() {
    const ViewType view = doors::RootView::CurrentViewType();
    return KindOf(view).Display == DisplayMode::BATTLE && view != ViewType::CombatReplay;
}

// `address` is "SERVER#BATTLE_ID|TOKEN", with or without the server; empty once the battle is over.
void TLCRunthroughController::NoteBattle(Text address) {
    const Text named = address.substr(address.find('#') + 1);
    const Text battleId = named.substr(0, named.find('|'));
    if (!battleId.empty()) mBattleId = battleId;
}

// The player's fleet has begun a battle. The client opens it at once, or after the battle in which the player is now.
// It doesn't interrupt a player who has opened a full-screen dialog since they sent the fleet.
void TLCRunthroughController::ResponseOnBattle(LineSubject, Text address) {
    log.Info("A fleet fights in a campaign");
    NoteBattle(address);
    doors::RootView::OnOrderAnswered.Raise();
    const std::optional<OpenDialogsSnapshot> dialogs = std::exchange(mDialogsAtOrder, std::nullopt);
    const bool isWaitedFor = dialogs && !dialogs->IsNewDialogOpen();
    if (!isWaitedFor && UIManager::Inst().IsFullScreenDialogOpen()) return;
    mHasBattleToShow = IsInFight();
    if (!mHasBattleToShow) doors::Campaigns::JoinBattle(address, FleetId());
}

void TLCRunthroughController::JoinAfterFight() {
    if (IsInFight() || !std::exchange(mHasBattleToShow, false)) return;
    if (const std::string address = ActiveBattleAddress(); !address.empty())
        doors::Campaigns::JoinBattle(address, FleetId());
}

// The server doesn't say who has won. But only a victory brings rewards or the next target.
bool TLCRunthroughController::HasWon() const {
    const Context* rewards = Node().Exists("previousRewards");
    return (rewards && rewards->Keys().begin() != nullptr)
        || Node().GetValueOrElse("targetIndex", 0) > Node().GetValueOrElse("previousTargetIndex", 0);
}

void TLCRunthroughController::ResponseOnResult(LineSubject) {
    if (!Comms()) return;
    // The dialog with the battle's result also says that the run is over.
    doors::Popups::HideOutcome(OverTag());
    // Stops the timer of a run that is over. Otherwise, the timer would close the dialog with the battle's result
    // before the player has read it.
    if (Node().GetValueOrElse("isRunning", 1) == 0) mTimer.Stop();
    mHasPendingBattleResult = true;
    TellOfResult();
}

void TLCRunthroughController::TellOfResult() {
    if (mHasPendingBattleResult && doors::RootView::CurrentViewType() == ViewType::Base)
        Controller()->OnTLCResult.Raise(*this);
}

void TLCRunthroughController::HandleOnDialogLoaded(Text tag) {
    if (tag == CampaignsInitData::TAG) ShowResult();
}

void TLCRunthroughController::ShowResult() {
    if (std::exchange(mHasPendingBattleResult, false)) OpenDialog<TLCBattleResultDialogInitData>(Id());
}

// ---- Time and target of the run ----

void TLCRunthroughController::ResponseOnTime(int secondsLeft) {
    mTimer.Stop();
    if (secondsLeft < 1) return OnTimeOver();
    mIsTimed = true;
    mTimer.Start(secondsLeft, 0, Call::Make<&TLCRunthroughController::OnTimeOver>(this));
}

// The run's time is over. The player has to begin a new run, so the result of the last battle is no longer shown.
void TLCRunthroughController::OnTimeOver() {
    OnTimeIsOver.Raise();
    mHasPendingBattleResult = false;
}

// Stops the run's timer when the player wins or gives up the run, as most servers don't stop it. When the timer runs
// out, it deletes the result of the last battle.
void TLCRunthroughController::ResponseOnRunning(int isRunning) {
    // If a run ends with fewer seconds left than this, it has ended because its time was over.
    constexpr float LATE = 5;
    ShowTarget();
    if (isRunning > 0 || !std::exchange(mIsTimed, false)) return;
    if (mTimer.Remaining() >= LATE || Node().GetValueOrElse("isLit", 0) > 0) return mTimer.Stop();
    doors::Popups::ShowOutcome({.Tag = OverTag(), .Title = "[/s.tlc_run_over_title]", .Message = "[/s.tlc_run_over]"});
}

// After a run, the campaign shows the first target of the next run.
void TLCRunthroughController::ShowTarget() {
    const bool isOver = Node().GetValueOrElse("isRunning", 1) == 0;
    if (auto* campaign = Controller()->FindObj<TLCEventController>(CampaignId()))
        campaign->OnCurrentTargetIndex(isOver ? 0 : Node().GetValueOrElse("targetIndex", 0));
}

}  // namespace qd
