#include "Game/Session/ServerEventHandler.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BattleResults/BattleResultController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Session/CurrentBattle.h"
#include "Game/Session/PlayerState.h"
#include "Game/Session/RootView.h"
#include "Game/Session/ViewSwitcher.h"
#include "Game/UIControllers/Accounts/GuestUpgradePrompt.h"
#include "Game/UIControllers/BattleResults/BattleNotice.h"
#include "Game/UIControllers/BattleResults/BattleReport.h"
#include "Game/UIControllers/Common/BaseRepair.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/GetResourcesComponent.h"
#include "Game/UIControllers/Common/Toasts/RewardToast.h"
#include "Game/UIControllers/Crafting/ConsumableRecycleDialog.h"
#include "Game/UIControllers/Fleets/FleetBattles.h"
#include "Game/UIControllers/Missions/MissionsDialog.h"
#include "Game/UIControllers/Offers/OfferNotices.h"
#include "Game/UIControllers/Relocation/RelocationDialog.h"
#include "Game/UIControllers/Store/CoinStoreDialog.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

const LineTable<ServerEventHandler> ServerEventHandler::EVENTS(
    {
        // clang-format off
        // the client has to load the whole game again
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnReloadBase>("rv")},
        // the answer to the request to show the base
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnViewBase>("v")},
        // refuses an order about TARGET; `dialog.messagebox` has the texts for each REASON
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnActionDenied>("ad")},
        // the player's base is attacked in so many seconds, or now
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnBattleStarted>("c")},
        // the attack on the base is over
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnBattleEnded>("ce")},
        // opens the report of a battle, which is JSON
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnBattleReport>("blu")},
        // a fleet of the player fights in so many seconds, or now
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnFleetInBattle>("bj")},
        // whether the player may take this name, 1 or 0
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnNameValidated>("qn")},
        // opens the store that sells coins
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnCoinStore>("bc")},
        // the player has received the coins that they have bought
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnCoinStore>("ctc")},
        // ends the visit to that store; nothing was bought
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnCoinStore>("cct")},
        // the purchase was cancelled
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnCoinStore>("bcc")},
        // shows items that the player has got
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnItemSplash>("dgs")},
        // an offer that opens by itself
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnOffer>("otfd")},
        // the same
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnOffer>("otfdf")},
        // a fleet was launched to this map
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnFleetLaunched>("l")},
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnRepairStarted>("pra")},
        // offers to repair the whole base
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnRepairOffer>("ra")},
        // a second offer, after the player has closed the first one
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnRepairOffer>("cra")},
        // offers to buy the resources that an order lacks
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnBulkPurchase>("bps")},
        // the mission's reward doesn't fit into the storage
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnMissionStorageFull>("ms")},
        {decltype(EVENTS)::On<&ServerEventHandler::DispatchToMissions>("mis")},
        // asks whether to cancel the building's work; the values of `smod` say what is lost
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnCancelModule>("mcd")},
        // the same for the work on a ship, with `sship`
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnCancelShip>("scd")},
        // asks whether to recycle the building
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnRecycleModule>("mrd")},
        // asks whether to recycle the ship
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnRecycleShip>("srd")},
        // asks whether to recycle the item
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnRecycleConsumable>("trd")},
        // a member of the alliance has helped with the player's work
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnAllianceHelp>("ah")},
        // the work has got as much help as it can get
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnAllianceHelpFull>("ahf")},
        // when the base can move to another planet, in seconds, and what forbids it
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnMovePossible>("sr")},
        // whether the base may move to the planet that the player has chosen, 1 or 0
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnMoveAllowed>("rlm")},
        // whether the base has moved, 1 or 0; MORE is its new server, or the reason
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnMoved>("rlc")},
        // "v,-1,fpl,PLANET,…": the planets that have room for another base
        {decltype(EVENTS)::On<&ServerEventHandler::ResponseOnPlanetsWithRoom>("fpl")},
        // clang-format on
    },
    2);

std::span<const UnhandledLine> ServerEventHandler::UnhandledLines() {
    using enum UnhandledLine::Then;
    static constexpr UnhandledLine LINES[] = {
        // clang-format off
        {"otfidd", ENDS, "offers, for those who make them"}, {"otfdd", ENDS, "offers, for those who make them"},
        // clang-format on
    };
    return LINES;
}

bool ServerEventHandler::Dispatch(Tokens line) {
    if (line.size() < 3) throw BadLine("an event has a subject and a code: " + JoinTokens(line));
    if (EVENTS.Dispatch(*this, line)) return true;
    const auto unhandled = std::ranges::find(UnhandledLines(), line[2], &UnhandledLine::Code);
    return unhandled != UnhandledLines().end() && unhandled->Does == UnhandledLine::Then::ENDS;
}

void ServerEventHandler::ResponseOnAllianceHelp(LineSubject, Text member, Text work, Text object) {
    mRootView.Get<AllianceController>().News().ShowHelpNotice(member, work, object);
}

void ServerEventHandler::ResponseOnAllianceHelpFull() { mRootView.Get<AllianceController>().News().TellOfFullHelp(); }

// ---- Moving the base to another planet ----

void ServerEventHandler::ResponseOnMovePossible(LineSubject, std::optional<double> paidIn, std::optional<double> freeIn,
    Text isLocked, Text areFleetsHome, SkippedToken, std::optional<Text> isMoving) {
    const auto locks = [](const Ref<TimedEncounter>& event) {
        return event->Node().GetValueOrElse("lockRelocate", 0) == 1;
    };
    auto* dialog = RelocationController::Shown();
    if (!dialog) return;  // the player has closed the dialog, or the request came from another device
    if (isMoving == "1") return RelocationController::Refuse("inprogress");
    if (isLocked == "1")
        return RelocationController::Refuse(
            std::ranges::any_of(mRootView.Get<BaseController>().FindAllObjectsOf<TimedEncounter>(), locks)
                ? "event"
                : "disabled");
    if (areFleetsHome == "0") return RelocationController::Refuse("fleetout");
    dialog->ShowTimes(paidIn.value_or(0), freeIn.value_or(0));
}

void ServerEventHandler::ResponseOnMoveAllowed(LineSubject, Text isAllowed) {
    if (auto* dialog = RelocationController::Shown())
        isAllowed == "1" ? dialog->Confirm() : RelocationController::Refuse("");
}

void ServerEventHandler::ResponseOnMoved(LineSubject, Text hasMoved, std::optional<Text> more) {
    if (hasMoved == "1") {
        if (!more || more->empty()) return RelocationController::Complete();
        GatewayConnection::SetGatewayNodeId(*more);
        return doors::Session::ReloadGame("The base lives at another server now");
    }
    if (auto* dialog = RelocationController::Shown()) dialog->EndWork();
    const std::string reason(more.value_or(""));  // some servers give no reason
    if (!reason.empty() && Context::Root().Exists("dialog.messagebox." + reason))
        HandleActionDeniedEvent(reason, "-1", "-1");
    else RelocationController::Refuse(reason);
}

void ServerEventHandler::ResponseOnPlanetsWithRoom(Tokens line) {
    if (auto* dialog = RelocationController::Shown()) dialog->ShowPlanets(line.subspan(3));
}

void ServerEventHandler::ResponseOnReloadBase() { doors::Session::ReloadForServer("rv"); }

void ServerEventHandler::ResponseOnViewBase() { mRootView.Get<ViewSwitcher>().ResponseOnBaseView(); }

// ---- Battles ----

// The player's base will be attacked in this number of seconds. If `seconds` is missing or 0, the attack has begun.
void ServerEventHandler::ResponseOnBattleStarted(
    LineSubject, std::optional<Text> battle, std::optional<double> seconds) {
    using enum PlayerState::Attack;
    log.Info("BASECOMBAT: Battle Started");
    const double left = seconds.value_or(0);
    BattleNotice& notice = mRootView.Get<BattleNotice>();
    // Must be called before `SetAttack`, which closes many dialogs.
    if (!doors::RootView::BaseInCombat()) notice.RememberIfPlayerIsBusy(left);
    mRootView.Get<PlayerState>().SetAttack(left > 0 ? ANNOUNCED : BEGUN);
    if (battle) notice.NoteRaid(*battle, TimeManager::GetTimeSeconds() + left);
}

static bool IsInBattleOfAnotherFleet(int fleet) {
    const CombatView* view = CombatView::Current();
    if (!view || view->InitParams().IsTutorial || view->InitParams().FleetId <= 0) return false;
    const CombatController& battle = view->BattleController();
    return !battle.IsPlayerSpectator() && battle.CurrentState() != CombatState::End
        && view->InitParams().FleetId != fleet;
}

// Shows the battle of one of the player's fleets. If the player is busy or the fleet was attacked, a notice is shown
// first.
void ServerEventHandler::ResponseOnFleetInBattle(LineSubject fleet, Text battle, std::optional<double> seconds) {
    const Ref<ProxyFleet> known = OwnFleet(fleet.Id);
    const bool isOnMap = known && known->MapID() > 0;
    if (isOnMap && (UIManager::Inst().IsFullScreenDialogOpen() || doors::RootView::IsBattleShown())) return;
    if (isOnMap && !mRootView.Get<CurrentBattle>().MayShowBattleUnasked(battle)) return;
    // null if the map's server hasn't sent the fleet yet
    const Ref<MetaFleetController> there = isOnMap ? known->MetaFleet() : nullptr;
    if (there && there->TargetId() == MetaObjectController::OWNER_NONE_STR)
        return FleetBattles::OpenLater(*known, seconds.value_or(0));
    const bool isFromBase = !isOnMap && doors::Views::CurrentMapId() < 0;
    CombatInitParams joined{
        .ReturnToBase = isFromBase, .IsForBaseTriggeredCombat = isFromBase, .ReturnMap = isOnMap ? known->MapID() : -1};
    if (there) joined = MapNavigation::BattleAt(*there);
    if (!FromText(fleet.Id, joined.FleetId)) throw BadLine("no fleet is called " + std::string(fleet.Id));
    if (IsInBattleOfAnotherFleet(joined.FleetId)) return;
    joined.BattleId = battle;
    mRootView.Get<CurrentBattle>().RequestCombatView(joined);
}

void ServerEventHandler::ResponseOnBattleReport(LineSubject, Text entry, Text /*medals*/, RestOfLine report) {
    if (doors::RootView::IsBattleShown()) return;
    if (const Ref<BattleResultDescr> read = BattleResultDescr::LoadFromJSON(report.Text))
        OpenDialog<KnownBattleReportInitData>(read, std::vector<BattleLootItem>(), entry);
}

bool ServerEventHandler::ResponseOnBattleEnded() {
    mRootView.Get<PlayerState>().SetAttack(PlayerState::Attack::NONE);
    mRootView.Get<BattleNotice>().EndRaid();
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->RequestRecentAttackers();
    return false;  // the base handles this event, too
}

void ServerEventHandler::ResponseOnNameValidated(LineSubject, Text name, Text isValid) {
    doors::RootView::OnNameValidate.Raise(name, isValid == "1");
}

void ServerEventHandler::ResponseOnCoinStore(Tokens line, LineSubject store) {
    ResponseOnCoinStoreEvent(store.Id, line[2]);
    if (line[2] == "ctc") GuestUpgradePrompt::AskAfterPurchase();
}

void ServerEventHandler::ResponseOnFleetLaunched(LineSubject map) {
    int mapId = 0;
    if (!FromText(map.Id, mapId)) throw BadLine("a fleet was launched to no map: " + std::string(map.Id));
    // if the player has left the base meanwhile, the view doesn't change
    const bool isInBase = doors::RootView::CurrentViewType() == ViewType::Base && !doors::Views::ChangeViewPending();
    if (isInBase && !FleetLaunch::HasPlayerOpenedSomethingElse()) doors::Views::RequestMetaView(mapId, nullptr);
}

void ServerEventHandler::ResponseOnItemSplash(LineSubject, std::string_view type, int count) {
    if (Context::Root().Exists("objects." + std::string(type)))
        ShowRewards(Context::Root().Process("[/s.items_received]"), {{std::string(type), count}});
}

void ServerEventHandler::ResponseOnOffer(LineSubject) {
    if (doors::RootView::TutorialState() == TutorialStateType::Inactive) OfferNotices::ShowOffer();
}

void ServerEventHandler::ResponseOnBulkPurchase(LineSubject offer) {
    doors::RootView::OnOrderAnswered.Raise();
    LoadBulkBuyResources(offer.Id);
}

void ServerEventHandler::ResponseOnMissionStorageFull(LineSubject, Text mission) {
    OpenWhenPossible(
        "mission." + std::string(mission), Call::Make<&SpawnMissionsResourceFullConfirmationDialog>(nullptr, mission));
}

void ServerEventHandler::DispatchToMissions(Tokens line) {
    if (auto* missions = mRootView.Get<BaseController>().FindFirstObj<MissionsController>())
        missions->DispatchEvent(line);
}

void ServerEventHandler::ResponseOnRepairOffer(LineSubject store) {
    DialogScheduler::Schedule({.Id = "repair",
        .What = DialogScheduler::Kind::REWARD,
        .Open = Call::Make<&SpawnBaseRepairDialog>(nullptr, std::string(store.Id))});
}

void ServerEventHandler::ResponseOnRepairStarted() {
    doors::RootView::OnOrderAnswered.Raise();
    EndBaseRepairDialog();
    BaseOrders::OnRepairBaseStarted();
}

// Returns the kind of work that the player wants to cancel in this building, such as "upgrade". A building can be
// repaired while it works on a ship or gets new parts. Then the repair isn't meant.
static std::string WorkToCancel(const ModuleController& module) {
    const Ref<BaseController> base = doors::RootView::Base();
    for (const std::string_view queue : {BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION, BaseNames::BUILD_QUEUE_EDIT})
        if (base && base->Queues().GetCurrentBuildingModule(queue) == &module) return BuildQueues::TagOfWorkIn(queue);
    return std::string(module.GetCurrentStateTag());
}

// The server has sent the costs of cancelling this work, and the player must confirm it.
static void ConfirmCancel(const ModuleController* module, std::string_view subject, std::string_view question) {
    if (module && BaseOrders::IsQuestionWanted(module->Id()))
        BaseOrders::ConfirmCancel(*module, WorkToCancel(*module), question, "instances.base." + std::string(subject));
}

void ServerEventHandler::ResponseOnCancelModule(LineSubject module) {
    ConfirmCancel(mRootView.Get<BaseController>().FindObj<ModuleController>(module.Id), module.Id, "smod");
}

void ServerEventHandler::ResponseOnCancelShip(LineSubject ship) {
    ConfirmCancel(mRootView.Get<BaseController>().GetMainBaseObject<ModuleController>(BaseNames::TAG_SHIPFACTORY),
        ship.Id, "sship");
}

void ServerEventHandler::ResponseOnRecycleModule(LineSubject module) {
    if (BaseOrders::IsQuestionWanted(module.Id)) OpenDialog<RecycleModuleInitData>(module.Id);
}

void ServerEventHandler::ResponseOnRecycleShip(LineSubject ship) {
    if (BaseOrders::IsQuestionWanted(ship.Id)) BaseOrders::ConfirmRecycleShip(ship.Id);
}

bool ServerEventHandler::ResponseOnRecycleConsumable(LineSubject consumable) {
    if (BaseOrders::IsQuestionWanted(consumable.Id)) OpenDialog<ConsumableRecycleInitData>(consumable.Id);
    return false;
}

// ---- Refusals ----

void ServerEventHandler::ResponseOnActionDenied(
    Tokens line, LineSubject target, Text reason, std::optional<Text> object) {
    doors::RootView::OnActionDenied.Raise(target.Id, reason);
    // the page of a battle report shows by itself that the report is gone
    if (mRootView.Get<BaseController>().FindObj<BattleResultController>(target.Id)) return;
    if (reason == "nes" && !ClientSettingsManager::Inst().GetSettingOrElse("base.enablebankallwarning", true)) return;
    const std::string why(reason), whom(target.Id), what(object.value_or(""));
    if (reason.find("stk") != Text::npos) {
        mRootView.Get<BaseController>().DispatchToObject(target.Id, line);
        return HandleStackingDeniedEvent(why, whom, what);
    }
    // If the player must finish another ship first, offers to finish that ship for coins.
    const auto* factory = mRootView.Get<BaseController>().GetMainBaseObject<ModuleController>(
        BaseNames::TAG_SHIPFACTORY);
    const ProgressWithCostProcess* work = factory ? factory->CurrentProcess() : nullptr;
    if (reason == "rshipb" && work && work->Cost() >= 0 && !doors::RootView::IsBattleShown())
        return FinishForCoins(*factory, nullptr, "conship_denied", PriceOnButton::NO);
    if (reason == "rshipb" && factory) return HandleActionDeniedEvent("busy", std::string(factory->Id()), "");
    HandleActionDeniedEvent(why, whom, what);
}

static std::string PlaceOf(const std::string& reason) { return "dialogs." + reason; }

static void ShowRefusal(const std::string& reason) {
    const std::string place = PlaceOf(reason);
    doors::Popups::ShowOutcome({.Tag = reason, .ContextPath = "/" + place});
    Context::Root().ClearData(place);  // the next refusal may be about another object
}

static void SetObject(Context& node, const std::string& object) {
    const Context& root = Context::Root();
    if (root.Exists("instances.base." + object)) node.SetItem("obj", ">/instances.base." + object);
    else if (root.Exists("objects." + object)) node.SetItem("obj", ">!/objects." + object);
    else node.SetPlainText("obj", object);
}

// Texts for refusals contain the names of objects, but the server may not have sent all of them. This function adds
// words for missing names, such as "your fleet" or "this building".
static void FillMissingNames(Context& node, const std::string& reason, const std::string& target) {
    const auto lacks = [&node](std::string_view text) {
        bool hasGap = false;
        (void)node.Process(text, hasGap);
        return hasGap;
    };
    const std::string message = "[/dialog.messagebox." + reason + ".message]";
    node.ClearData("unnamed");
    if (!lacks(message)) return;
    Context::Root().SetItem("dialog.unnamed.building.name", "[/s.unnamed_building]");
    Context::Root().SetItem("dialog.unnamed.other.name", "[/s.unnamed_other]");
    const bool hasName = !lacks("[name]"), hasType = !lacks("[type.name]");
    const Ref<Context> unnamed = node.Get("unnamed");
    unnamed->SetItem("_inherits", ">/instances.base." + target);
    if (!hasName) unnamed->SetItem("name", "[/s.unnamed_fleet]");
    if (!hasType) unnamed->SetItem("type", ">/dialog.unnamed.building");
    node.SetItem("_inherits", ">/" + PlaceOf(reason) + ".unnamed");
    if (!lacks(message)) return;
    node.ClearData("obj");
    node.SetItem("obj", ">/dialog.unnamed.other");
}

// Tells the player why the server has refused an order. The text for the reason may name `target` and `object`.
void ServerEventHandler::HandleActionDeniedEvent(
    const std::string& reason, const std::string& target, const std::string& object) {
    if (!Context::Root().Exists("dialog.messagebox." + reason))
        return log.Remote(
            "ERROR.RootView.HandleActionDeniedEvent", "Failed to find pop up dialog for message: ", reason);
    const Ref<Context> node = Context::Root().Get(PlaceOf(reason));
    node->SetItem("_inherits", ">/instances.base." + target);
    if (!object.empty()) SetObject(*node, object);
    FillMissingNames(*node, reason, target);
    ShowRefusal(reason);
}

// Shows that the ship has an item of this kind already.
void ServerEventHandler::HandleStackingDeniedEvent(
    const std::string& reason, const std::string& target, const std::string& object) {
    static constexpr struct {
        Text Category, Reason, Message;
    } MESSAGES[] = {
        {"shield", "", "[/s.dialog_stkmc_shields_message]"},
        {"thruster", "", "[/s.dialog_stkc_thrusters_message]"},
        {"", "stkmc", "[/s.dialog_stkmc_specials_message]"},
        {"", "stkc", "[/s.dialog_stkmc_specials_message]"},
        {"", "", "[/s.dialog_stkme_specials_message]"},
    };

    const Context* type = object.empty() ? nullptr : Context::Root().Exists("objects." + object);
    if (!type) return;
    const std::string category = type->GetValueOrElse("specialCategory", "");
    const Ref<Context> node = Context::Root().Get(PlaceOf(reason)),
                       box = Context::Root().Get("dialog.messagebox." + reason);
    if (category.empty()) {
        node->ClearData("obj");
        node->SetItem("obj", ">/objects." + object);
        box->SetItem("message", "[/s.dialog_" + reason + "_message]");
    } else {
        const auto fits = [&](const auto& row) {
            return (row.Category.empty() || row.Category == category) && (row.Reason.empty() || row.Reason == reason);
        };
        node->SetItem("_inherits", ">/instances.base." + target);
        box->SetItem("message", type->Process(std::ranges::find_if(MESSAGES, fits)->Message));
        SetObject(*node, object);
    }
    ShowRefusal(reason);
}

}  // namespace qd
