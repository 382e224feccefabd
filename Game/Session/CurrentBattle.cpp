#include "Game/Session/CurrentBattle.h"
#include "Game/Comms/Combat/BattleReplayStream.h"
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Combat/CombatReplayController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Session/BattleAddress.h"
#include "Game/UIControllers/System/InternetStatusComponent.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Game/Views/ViewRequest.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/Services.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"

namespace qd {

static ViewType KindOfView(const CombatInitParams& battle) {
    if (battle.IsTutorial) return ViewType::CombatTutorial;
    return battle.IsBaseCombat ? ViewType::BaseCombat : ViewType::Combat;
}

CurrentBattle::CurrentBattle() {
    doors::Views::RequestCombatView.Set<&CurrentBattle::RequestCombatView>(this);
    doors::Views::RequestCombatReplayView.Set<&CurrentBattle::RequestCombatReplayView>(this);
    doors::Views::RequestCombatEncounterView.Set<&CurrentBattle::RequestCombatEncounterView>(this);
    doors::Views::BattlePlace.Set<&CurrentBattle::Place>(this);
    doors::Views::LeaveBattle.Set<&CurrentBattle::LeaveBattle>(this);
    doors::Views::LeaveLostBattle.Set<&CurrentBattle::LeaveLostBattle>(this);
    doors::Views::OnViewTypeChanged.Add<&CurrentBattle::ResponseOnViewType>(this);
    doors::Maps::OnFleetBattle.Add<&CurrentBattle::ResponseOnFleetBattle>(this);
    Services::CombatConnection.Set<&CurrentBattle::ConnectionDetails>(this);
}

void CurrentBattle::Dispose() {
    RememberLostBattle();
    Disposable::Dispose();
    DisposeBattleComms(Ended::BY_US);
}

void CurrentBattle::Update(float dt) {
    if (const Ref<BattleSocketConnection> comms = mBattleComms) comms->Update(dt);
    for (const Ref<BattleReplayStream>& replay : {mBattleReplayStream, mNextReplay})
        if (replay) replay->Update(dt);
    const Ref<CombatController> battle = mCombatController;
    // a replay begins only when its view is visible, so that the player sees its start
    const bool waits = battle && battle->IsReplay() && doors::Hud::IsLoadingScreenActive();
    if (battle) battle->Update(waits ? 0 : dt);
    InternetStatusComponent::SetBattleLate(HasBegun() && battle->IsServerSilent());
}

std::string CurrentBattle::ConnectionDetails() const {
    return mBattleComms ? mBattleComms->ConnectionDetails() : std::string();
}

// ---- Joining ----

void CurrentBattle::RequestCombatView(const CombatInitParams& battle) {
    if (battle.BattleId.empty() && battle.EncounterId.empty()) return log.Error("Ignoring request to join null battle");
    HUDNotificationManager::EndNotices("pveBattleReport");
    const bool isSame = battle.BattleId == mCombatInitParams.BattleId
        && battle.EncounterId == mCombatInitParams.EncounterId;
    // If the battle hasn't begun and there is no loading screen, the last attempt to join it has failed.
    const bool isComing = HasBegun() || doors::Hud::IsLoadingScreenActive();
    if (mBattleComms && isComing && isSame && battle.IsSpectator == mCombatInitParams.IsSpectator) return;
    doors::Hud::EnableLoadingScreen(KindOfView(battle));
    mCombatInitParams = battle;
    if (const int map = doors::Views::CurrentMapId(); battle.ReturnMap >= 0) mMapId = battle.ReturnMap;
    // If the player goes straight from one battle to another, `mMapId` doesn't change.
    else if (map >= 0 || !mIsShown) mMapId = map;
    ConnectToCombatServer();
}

// The coordinates of the battle, as text. If they aren't known, returns those of the player's base or fleet that fights
// in it.
std::string CurrentBattle::Place() const {
    const CombatInitParams& battle = mCombatInitParams;
    if (!battle.BattleLocClientCoords.empty() || mBattleReplayStream) return battle.BattleLocClientCoords;
    if (battle.IsClientBase) return doors::Maps::HomeClientCoords();
    const Ref<ProxyFleet> fleet = OwnFleet(ToText(battle.FleetId));
    const Ref<MetaFleetController> there = fleet ? fleet->MetaFleet() : nullptr;
    return there ? there->ChatCoordinateString() : std::string();
}

bool CurrentBattle::MayShowBattleUnasked(std::string_view battleId) const {
    const bool isOnTheWay = (mBattleComms || mNextReplay) && doors::Hud::IsLoadingScreenActive();
    return !isOnTheWay || BattleAddress::From(battleId).Id == sBattleToRejoin;
}

// If the player watches a battle and one of their fleets begins to fight in it, the player joins the battle.
void CurrentBattle::ResponseOnFleetBattle(ProxyFleet& fleet, bool begins) {
    const Ref<MetaFleetController> there = begins && mBattleComms && mCombatInitParams.IsSpectator ? fleet.MetaFleet()
                                                                                                   : nullptr;
    if (!there || BattleAddress::From(there->BattleServerID()).Id != BattleAddress::From(mCombatInitParams.BattleId).Id)
        return;
    CombatInitParams joined = mCombatInitParams;
    joined.BattleId = there->BattleServerID();
    joined.IsSpectator = false;
    (void)FromText(fleet.Id(), joined.FleetId);
    RequestCombatView(joined);
}

bool CurrentBattle::RequestCombatEncounterView(
    std::string_view encounterId, int fleetIndex, std::string_view fleetEncounterId) {
    CombatInitParams battle{.IsForBaseTriggeredCombat = true,
        .EncounterId = std::string(encounterId),
        .FleetEncounterId = std::string(fleetEncounterId)};
    if (fleetIndex != 0) {
        const ProxyFleet* fleet = doors::RootView::Fleets()->GetFleetFromIndex(fleetIndex);
        if (!fleet || StatusOf(fleet->BaseFleet()) != FleetStatus::READY || !FromText(fleet->Id(), battle.FleetId))
            return log.Error("Join encounter - fleet index ", fleetIndex, " does not exist"), false;
    }
    RequestCombatView(battle);
    return !encounterId.empty();
}

void CurrentBattle::ConnectToCombatServer() {
    const Config& config = Config::Inst();
    BattleAddress address = BattleAddress::From(mCombatInitParams.BattleId);
    if (address.Host.empty())
        address.Host = config.COMBAT_SERVER_HOST.empty() ? "127.0.0.1" : config.COMBAT_SERVER_HOST;
    const bool isHere = address.Address.empty() || address.Address == "127.0.0.1" || address.Address == "localhost";
    if (config.BUILD_ENV == "sandbox" && isHere) address.Address = config.GATEWAY_SERVER_IP;
    mCombatInitParams.BattleUID = address.Pass;
    DisposeBattleComms(Ended::BY_US);
    mBattleComms = New<BattleSocketConnection>(
        config.USER_ID_INT, address.Host, address.Address, config.COMBAT_SERVER_PORTS);
    mBattleComms->OnConnected.Add<&CurrentBattle::OnBattleCommsConnected>(this);
    mBattleComms->OnBattleJoined.Add<&CurrentBattle::OnBattleCommsBattleJoined>(this);
    mBattleComms->OnConnectionFailed.Add<&CurrentBattle::OnBattleCommsConnectionFailed>(this);
    mBattleComms->OnCombatRejected.Add<&CurrentBattle::OnCombatRejected>(this);
    mBattleComms->OnBattleDisconnected.Add<&CurrentBattle::OnBattleDisconnected>(this);
    mBattleComms->ShouldSyncGroupedUnits = ClientSettingsManager::Inst().GetSettingOrElse(
        "meta.holdgroupformation", false);
}

void CurrentBattle::OnBattleCommsConnected() {
    const CombatInitParams& battle = mCombatInitParams;
    const std::string id = BattleAddress::From(battle.BattleId).Id;
    log.Info("[combat] onCombatSocketConnected: connecting to ", id.empty() ? "encounter " + battle.EncounterId : id);
    const uint32_t aiMode = ClientSettingsManager::Inst().GetSettingOrElse("combatHud.combatAI", true);
    const std::string name = Context::Root().GetValueOrElse("instances.base.PlayerInfo.name", "");
    if (id.empty())
        mBattleComms->ConnectToEncounter(
            battle.EncounterId, static_cast<uint32_t>(battle.FleetId), battle.FleetEncounterId, name, aiMode);
    else mBattleComms->ConnectToBattle(id, battle.BattleUID, battle.IsSpectator, name, aiMode, battle.TestBattleSide);
}

void CurrentBattle::OnBattleCommsBattleJoined() {
    log.Info("[combat] Joined Battle");
    sBattleToRejoin.clear();
    if (mCombatController) return log.Warn("Reload Same Combat");
    const BattleAddress address = BattleAddress::From(mCombatInitParams.BattleId);
    const BattleStart start{.BattleId = address.Id.empty() ? mCombatInitParams.EncounterId : address.Id,
        .IsSpectator = mCombatInitParams.IsSpectator};
    if (mCombatInitParams.IsTutorial) Follow(New<CombatTutorialController>(mBattleComms, mBattleComms, start));
    else Follow(New<CombatController>(mBattleComms, mBattleComms, start));
}

void CurrentBattle::Follow(Ref<CombatController> battle) {
    mCombatController = std::move(battle);
    mCombatController->OnBattleEnded.Add<&CurrentBattle::ResponseOnBattleEnded>(this);
    mCombatController->OnReceivedFullState.Add<&CurrentBattle::ShowBattle>(this);
}

bool CurrentBattle::HasBegun() const { return mCombatController && mCombatController->HasReceivedFullState(); }

void CurrentBattle::ShowBattle() {
    // the server may start the same battle anew; the view for it exists already then
    if (!mCombatController || mShownBattle.Get() == mCombatController.Get()) return;
    mShownBattle = mCombatController.Get();
    mIsShown = true;
    doors::Views::RequestView({.Kind = mBattleReplayStream ? ViewType::CombatReplay : KindOfView(mCombatInitParams),
        .Make = [battle = mCombatController, init = mCombatInitParams] { return New<CombatView>(*battle, init); }});
}

// ---- Stored battles ----

// The player may open a replay from the chat during a battle. Then a question asks first whether to leave the battle.
void CurrentBattle::RequestCombatReplayView(std::string_view filename) {
    if (filename.empty()) return log.Error("Ignoring request to load a null/empty battle");
    CombatView::AskToLeave(Call::Make<&CurrentBattle::LoadReplay>(this, std::string(filename)));
}

// The present view stays until the recording is loaded.
void CurrentBattle::LoadReplay(std::string filename) {
    SafeDispose(mNextReplay);
    doors::Hud::EnableLoadingScreen(ViewType::CombatReplayPending);
    mNextReplay = New<BattleReplayStream>();
    mNextReplay->LoadReplay(filename, 0, CallWith<bool>::Make<&CurrentBattle::OnReplayStreamLoaded>(this));
}

void CurrentBattle::OnReplayStreamLoaded(bool wasSuccessful) {
    if (!wasSuccessful) {
        SafeDispose(mNextReplay);
        doors::Hud::DisableLoadingScreen();
        doors::Popups::Add({.Tag = "battleReplayFail"});
        return OnReplayFailed.Raise();
    }
    const Ref<BattleReplayStream> replay = std::exchange(mNextReplay, nullptr);
    DisposeBattleComms(Ended::BY_US);
    mBattleReplayStream = replay;
    const bool returnsToBase = mIsShown ? mCombatInitParams.ReturnToBase
                                        : doors::RootView::CurrentViewType() == ViewType::Base;
    // If a battle is shown, `mMapId` is already the map to which the player returns.
    if (!mIsShown) mMapId = doors::Views::CurrentMapId();
    const Ref<Worker> returnWorker = mIsShown ? mCombatInitParams.ReturnWorker : MapNavigation::ReturnHere();
    const auto fleet = mFleetsInReplays.find(replay->ReplayId());
    mCombatInitParams = {.IsSpectator = true,
        .ReturnToBase = returnsToBase,
        .IsForBaseTriggeredCombat = true,
        .ReturnWorker = returnWorker,
        .FleetId = fleet == mFleetsInReplays.end() ? 0 : fleet->second};
    Follow(New<CombatReplayController>(replay));
}

// ---- When a battle can't be joined ----

// Shows no message, as the connection has shown one already.
void CurrentBattle::OnBattleCommsConnectionFailed() {
    log.Error("Failed to connect to battle");
    DisposeBattleComms(Ended::BY_ITSELF);
    doors::Hud::DisableLoadingScreen();
}

void CurrentBattle::OnCombatRejected(uint32_t reason) {
    using Connection = BattleSocketConnection;
    log.Info("Combat Rejected.  Reason: ", reason);
    const bool isOver = reason == Connection::CONNECTION_STATE_COMBAT_NOT_FOUND,
               isFull = reason == Connection::CONNECTION_STATE_COMBAT_FULL;
    if (isOver && dynamic_cast<CombatTutorialController*>(mCombatController.Get()))
        return log.Info("OnCombatRejected in Combat Tutorial. Tutorial is complete");
    if (isOver) return TellItIsOver();
    DisposeBattleComms(Ended::BY_US);
    if (isFull)
        doors::Session::OnCombatServerFail("Combat Rejected: Combat Full. No more spectators allowed", "bdcfull");
    else doors::Session::OnCombatServerFail("Combat Rejected: Unknown. Code: " + ToText(reason), "bdc");
}

void CurrentBattle::TellItIsOver() {
    DisposeBattleComms(Ended::BY_US);
    doors::Session::OnCombatServerFail("Combat Rejected: Combat Not Found", "bdcnotfound");
}

// ---- Leaving ----

void CurrentBattle::RememberLostBattle() const {
    if (mBattleComms && HasBegun() && !mCombatInitParams.IsSpectator)
        sBattleToRejoin = BattleAddress::From(mCombatInitParams.BattleId).Id;
}

void CurrentBattle::OnBattleDisconnected(BattleSocketConnection& connection) {
    if (&connection != mBattleComms.Get() || IsDisposed()) return;
    // after its battle the tutorial continues, and shows the base by itself
    if (HasBegun() && connection.IsTutorial() && connection.UserTriggeredDisconnect) return;
    RememberLostBattle();
    if (HasBegun()) return LeaveBattle();
    DisposeBattleComms(Ended::BY_ITSELF);
    log.Remote("ERROR.RootView.OnBattleDisconnected", "Failed initial connection to combat server");
    doors::Session::OnCombatServerFail("Failed initial connection to combat server", "bdc");
}

void CurrentBattle::LeaveBattle() { GoBack({.IsForced = true}); }

// Leaves a battle whose connection was lost, unless the player has joined another battle meanwhile.
void CurrentBattle::LeaveLostBattle() {
    if (!mBattleComms && !mCombatController) LeaveBattle();
}

void CurrentBattle::ResponseOnBattleEnded(std::string_view battleLog, std::string_view battleId) {
    const Ref<BattleResultDescr> report = BattleResultDescr::LoadFromJSON(battleLog, battleId);
    if (!report && !HasBegun()) return TellItIsOver();
    const PlayerResult* own = report ? report->GetLocalPlayerResult() : nullptr;
    if (report && mCombatController) {
        report->Seconds = static_cast<float>(mCombatController->Clock().ServerTime()) / 1000;
        constexpr float LAST_MOMENT = 500;  // milliseconds
        const float left = mCombatController->Facts().BattleRemainingTimer;
        report->IsTimeOver = left >= 0 && left < LAST_MOMENT;
        report->MapId = mCombatController->MapId() > 0 ? mCombatController->MapId() : mMapId;
        if (mCombatInitParams.FleetId > 0)
            report->Fleet = Context::Root().GetValueOrElse(
                fmt::format("instances.base.{}.name", mCombatInitParams.FleetId), "");
        mFleetsInReplays[report->replayId] = mCombatInitParams.FleetId;
    }
    GoBack({.HasResult = report != nullptr, .IsBaseHit = own && own->HasBase()});
    if (report) OnBattleResult.Raise(*report);
}

// Returns a worker that moves the camera to the player's fleet, or null if the fleet isn't on the map.
Ref<Worker> CurrentBattle::CameraMoveToFleet() const {
    const Ref<ProxyFleet> fleet = OwnFleet(ToText(mCombatInitParams.FleetId));
    const Ref<MetaFleetController> there = fleet ? fleet->MetaFleet() : nullptr;
    return there && there->MapId() == mMapId ? MapNavigation::BattleAt(*there).ReturnWorker : nullptr;
}

// Shows the view to which the player returns after a battle. The battle ends when that view replaces it, or at once if
// the battle isn't shown yet.
void CurrentBattle::GoBack(const BattleExit& exit) {
    if (!mIsShown) {
        // no new view will come that would remove the loading screen
        if (mCombatController) doors::Hud::DisableLoadingScreen();
        return DisposeBattleComms(Ended::BY_US);
    }
    BattleExit known = exit;
    known.MapId = mMapId;
    known.IsReplay = mBattleReplayStream != nullptr;
    known.IsBaseInCombat = doors::RootView::BaseInCombat();
    const ViewAfterBattle view = FindViewAfterBattle(mCombatInitParams, known);
    if (view == ViewAfterBattle::BASE) return doors::Views::RequestBaseView(nullptr);
    const bool isMap = view == ViewAfterBattle::MAP;
    // `ReturnWorker` moves the map's camera to the right place. It may be missing after a reconnect.
    const Ref<Worker> arrival = mCombatInitParams.ReturnWorker || !isMap ? mCombatInitParams.ReturnWorker
                                                                         : CameraMoveToFleet();
    doors::Views::RequestMetaView(isMap ? mMapId : doors::Maps::HomePlanet(), arrival);
}

void CurrentBattle::ResponseOnViewType(ViewType view) {
    const bool wasShown = std::exchange(mIsShown, KindOf(view).Display == DisplayMode::BATTLE);
    if (wasShown && !mIsShown) DisposeBattleComms(Ended::BY_US);
}

void CurrentBattle::DisposeBattleComms(Ended how) {
    SafeDispose(mNextReplay);
    if (const Ref<CombatController> battle = std::exchange(mCombatController, nullptr)) battle->Dispose();
    SafeDispose(mBattleReplayStream);
    const Ref<BattleSocketConnection> comms = std::exchange(mBattleComms, nullptr);
    if (!comms) return;
    comms->UserTriggeredDisconnect |= how == Ended::BY_US;
    comms->Dispose();
}

}  // namespace qd
