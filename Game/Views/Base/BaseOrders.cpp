#include "Game/Views/Base/BaseOrders.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Utils/Prices/ResourceStorage.h"
#include "Game/Views/Base/BuildingOrder.h"
#include "Game/Views/ViewSwitchWorker.h"
#include "Lib/Core/SessionValue.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/OpenDialogsSnapshot.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd::BaseOrders {

static constexpr Logger baseOrdersLog{"BaseOrders"};

// ---- Confirmations that the server asks for ----

// Where the player gave an order. If they have left this view or dialog, the server's question about the order isn't
// shown.
struct OrderOrigin {
    ViewType View;
    std::optional<WeakRef<DialogController>> Dialog = {};  // none if the player pressed a button of a menu
    OpenDialogsSnapshot Dialogs = {};
};
// The key is the id of the object, or "" for the repair of the whole base.
static SessionValue<std::map<std::string, OrderOrigin, std::less<>>> sOrderOrigins;

// Sends nothing while the same request is under way: otherwise the server would ask for a second confirmation.
static void Ask(std::string_view objectId, const std::function<void()>& send) {
    static SessionValue<std::map<std::string, WeakRef<PendingOrder>, std::less<>>> sUnderWay;
    OrderOrigin& asked = (*sOrderOrigins)[std::string(objectId)] = {.View = doors::RootView::CurrentViewType()};
    if (DialogController* dialog = UIManager::Inst().FrontDialog()) asked.Dialog = dialog;
    asked.Dialogs.Take();
    WeakRef<PendingOrder>& last = (*sUnderWay)[std::string(objectId)];
    if (last && last->IsWaiting()) return;
    send();
    const auto order = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    last = order;
    (void)order->BeginWithAck(objectId);
}

void AskToRecycle(std::string_view objectId) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (comms) Ask(objectId, [&] { comms->RecycleRequest(objectId); });
}

void AskToRepairAll() {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (comms) Ask("", [&] { comms->RepairAllStore(); });
}

bool IsQuestionWanted(std::string_view objectId) {
    const auto asked = sOrderOrigins->extract(std::string(objectId));
    if (doors::RootView::IsBattleShown()) return false;
    if (!asked) return true;
    const auto& [view, dialog, dialogs] = asked.mapped();
    return view == doors::RootView::CurrentViewType() && (dialog ? bool(*dialog) : !dialogs.IsNewDialogOpen());
}

// ---- Cancelling ----

void OnCancelProcess(ModuleController& module, std::string_view tag) {
    const std::string process(tag.empty() ? module.GetCurrentStateTag() : tag), path = module.FullContextStr();
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (process == "idle" || process == "prod") return;  // the work has ended meanwhile
    // the server itself asks the player before it cancels these processes
    if (process == "concomp" || process == "conship" || process == "refitship")
        return Ask(module.Id(), [&] { comms->CancelRequest(module.Id()); });
    if (process == "repairfleet") {
        PendingOrder::Send(fmt::format("[/{}.stateTag]", path), [&] {
            module.Node().SetItem("repairs", "");
            comms->CancelProcess(module.Id(), process);
        });
        return;
    }
    if (process == "craft" || process == "build" || process == "upgrade")
        return ConfirmCancel(module, process, "smod", path);
    if (process != "research") return baseOrdersLog.Error("Error: BaseView.OnCancel - ", process, " is not handled");
    const std::string subject = module.Node().GetValueOrElse("researching.type", "");
    if (!subject.empty()) ConfirmCancel(module, process, "sres", "objects." + subject);
}

// Called when the player has answered whether to cancel `process`. If `process` has ended meanwhile, nothing is
// cancelled, since the building may have begun other work of the same kind.
static void OnCancelAnswer(
    std::string_view button, Ref<ProgressWithCostProcess> process, std::string_view moduleId, std::string_view tag) {
    if (!process || !process->IsDisposed()) OnCancelConfirmation(button, moduleId, tag);
}

void ConfirmCancel(
    const ModuleController& module, std::string_view tag, std::string_view question, std::string_view contextPath) {
    // false while this work waits, for example until the building has been repaired
    const bool isCurrent = module.GetCurrentStateTag() == tag;
    PopupMessage message{.Tag = "ProcessCancelPopup",
        .Callback = PopupCall::Make<&OnCancelAnswer>(nullptr,
            Ref<ProgressWithCostProcess>(isCurrent ? module.CurrentProcess() : nullptr), std::string(module.Id()),
            std::string(tag)),
        .ContextPath = "/" + std::string(contextPath),
        .ContextString = "/dialog.messagebox." + std::string(question)};
    UIManager::Inst().QueueDialog(New<CancelProcessInitData>(std::move(message), module.Id(), tag));
}

void OnCancelConfirmation(std::string_view button, std::string_view moduleId, std::string_view tag) {
    const auto* module = FindInBase<ModuleController>(moduleId);
    const bool isAgreed = button == "yes" || button == "ok";
    if (isAgreed && module && std::ranges::count(module->GetAllActiveQueueNames(), tag) > 0)
        PendingOrder::Send(fmt::format("[/instances.base.{0}.stateTag][/instances.base.{0}.{1}.tag]", moduleId, tag),
            [&] { doors::RootView::BaseComms()->CancelProcess(moduleId, tag); });
}

// ---- Building ----

enum class BuildingState { NONE, IS_ORDERED, IS_ASKED_ABOUT };
struct LastBuildOrder {
    BuildingState State = BuildingState::NONE;
    double OrderedAt = 0;  // seconds
};
static SessionValue<LastBuildOrder> sBuilding;

static void NoteBuildingOrder() {
    // If nothing is selected when the new building appears, the view selects the building.
    doors::Hud::SelectObject(nullptr);
    *sBuilding = {BuildingState::IS_ORDERED, TimeManager::GetTimeSeconds()};
}

bool ConsumeBuildingOrder() {
    constexpr double LOST = 60;  // seconds after which the order counts as refused or lost
    if (sBuilding->State != BuildingState::IS_ORDERED) return false;
    sBuilding->State = BuildingState::NONE;
    return TimeManager::GetTimeSeconds() < sBuilding->OrderedAt + LOST;
}

void ConstructModule(std::string_view moduleType, Missing missing, BuildSpeed pace) {
    NoteBuildingOrder();
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (missing == Missing::IS_BOUGHT) comms->PurchaseResourcesForNewModule(moduleType);
    else comms->Build(moduleType, pace == BuildSpeed::INSTANT);
}

static void OrderModule(std::string_view moduleType, Missing missing, BuildSpeed pace) {
    PendingOrder::Send({}, [&] { ConstructModule(moduleType, missing, pace); });
}

void ConstructModuleOnBaseLoad(std::string_view moduleType, Missing missing, BuildSpeed pace) {
    if (doors::RootView::CurrentViewType() == ViewType::Base) return ConstructModule(moduleType, missing, pace);
    if (!CheckAndTell(BaseWork::BUILD)) return;
    const std::vector<Ref<Worker>> steps{New<DefaultBaseViewSwitchWorker>(),
        New<RunCallWorker>(Call::Make<&OrderModule>(nullptr, std::string(moduleType), missing, pace))};
    doors::Views::RequestBaseView(New<SequentialWorker>(steps));
}

// ---- Recycling ----

static void WarnOfLoss(Ref<PopupCall> callback) {
    doors::Popups::Add({.Tag = "scraprefundloss",
        .Title = "[/s.engine_recycle_warning_title]",
        .Message = "[/s.engine_recycle_reduced_refund]",
        .Buttons = {{"[/s.module_recycle]", "ok", ButtonType::Red},
            {.Label = "[/s.contextbutton_cancel:U]", .Id = "cancel", .IsBackButtonDefault = true}},
        .Callback = std::move(callback)});
}

static void OnRefundWarning(std::string_view button, std::string_view moduleId) {
    if (button == "ok") RecycleBuilding(moduleId, LossWarning::NOT_NEEDED);
}

// The client removes the ship or building at once, so only an acknowledgement shows whether the server has received the
// order.
void SendRecycling(std::string_view id) {
    doors::RootView::BaseComms()->Recycle(id);
    (void)New<PendingOrder>(PendingOrder::From::ELSEWHERE)->BeginWithAck(id);
}

// Tells the player that the object can't be recycled now, for example because its work has begun since the question was
// asked.
static void ShowBusyMessage() {
    doors::Popups::ShowOutcome({.Tag = "recyclebusy", .Title = "[/s.module_recycle]", .Message = "[/s.recycle_busy]"});
}

bool CanRecycle(const ModuleController& module) {
    return module.GetCurrentStateTag() == "idle" || module.GetCurrentStateTag() == "prod";
}

void RecycleBuilding(std::string_view moduleId, LossWarning warning) {
    if (warning == LossWarning::NEEDED)
        return WarnOfLoss(PopupCall::Make<&OnRefundWarning>(nullptr, std::string(moduleId)));
    const Ref<ModuleController> module = FindInBase<ModuleController>(moduleId);
    if (!module) return doors::Popups::ShowTargetGone();
    if (!CanRecycle(*module)) return ShowBusyMessage();
    AudioEngine::PlayBank("uimodulerecycle");
    SendRecycling(moduleId);
    module->Dispose();
}

static Ref<BaseShipController> FindShip(std::string_view id) { return FindInBase<BaseShipController>(id); }

static bool IsRefundLost(const BaseShipController& ship) {
    const Context* type = ship.Node().Exists("type");
    return type && qd::IsRefundLost(*type);
}

static void RecycleShip(std::string_view button, std::string_view shipId, LossWarning warning) {
    const Ref<BaseShipController> ship = FindShip(shipId);
    if (button != "ok") return;
    if (!ship) return doors::Popups::ShowTargetGone();
    if (!ShipTransfers::CanMove(ship.Get())) return ShowBusyMessage();
    if (warning == LossWarning::NEEDED && IsRefundLost(*ship))  // the storage has filled up since the player was asked
        return WarnOfLoss(PopupCall::Make<&RecycleShip>(nullptr, std::string(shipId), LossWarning::NOT_NEEDED));
    AudioEngine::PlayBank("uishipscrap");
    SendRecycling(shipId);
    ship->Dispose();
}

void ConfirmRecycleShip(std::string_view shipId) {
    const Ref<BaseShipController> ship = FindShip(shipId);
    if (!ship) return;
    std::string message = ship->HasPersistentComponent() ? "[/s.engine_scrap_ship_reusable_confirmation]"
                                                         : "[/s.engine_scrap_ship_confirmation]";
    const bool isRefundLost = IsRefundLost(*ship);
    if (isRefundLost) message += "\n[/s.engine_recycle_reduced_refund]";
    if (ship->Node().GetValueOrElse("type.refundConsumableNum", 0) > 0) message += "\n[/s.recycle_ship_parts]";
    const auto record = New<GenericPopupInitData>(PopupMessage{.Tag = "recycleship",
        .Title = "[/s.dialog_recmod_title]",
        .Message = std::move(message),
        .Buttons = {{"[/s.dialog_recycleship_visual_accept_value]", "ok", ButtonType::Red},
            {"[/s.dialog_recycleship_visual_cancel_value]", "cancel"}},
        .Callback = PopupCall::Make<&RecycleShip>(
            nullptr, std::string(shipId), isRefundLost ? LossWarning::NOT_NEEDED : LossWarning::NEEDED),
        .ContextPath = ship->Path() + ".type"});
    record->DialogTemplateOverride = "UIAssets/Fleets/RecycleShipDialog.template";
    UIManager::Inst().QueueDialog(record);
}

// ---- Repairs, missing power and missing resources ----

void SpawnModuleUnpoweredDialog(std::string_view contextPath) {
    const Context* node = Context::Root().Exists(contextPath);
    const auto text = [&](std::string_view key) { return node ? node->Process(key) : std::string(key); };
    doors::Popups::AddError({.Tag = "UNPOWERED",
        .Title = text("[/s.dialog_mr_title_uppercase]"),
        .Message = text("[/s.dialog_unpowered_message]"),
        .Buttons = {{"[/s.ok:U]", "ok", ButtonType::Red}}});
}

void OnConfirmInstantRepair(std::string_view storeId) {
    PendingOrder::Send(fmt::format("[/instances.base.{}.repairAll]", storeId),
        [&] { doors::RootView::BaseComms()->PurchaseFromStore(storeId, "-1"); });
}

// Returns a text with a placeholder for the "visstate" of each damaged building that isn't being repaired yet. The
// text's value changes once the server has begun the repairs.
static std::string DamagedBuildingStates() {
    std::string looks;
    for (const auto& module : doors::RootView::Base()->FindAllObjectsOf<ModuleController>())
        if (module->Health() < 1 && module->Node().GetValueOrElse("visstate", "") != "repairing")
            looks += "[/" + module->FullContextStr() + ".visstate]";
    return looks;
}

void OnDeclineInstantRepair() {
    const auto send = [] { doors::RootView::BaseComms()->RepairAllBase(); };
    const std::string waiting = DamagedBuildingStates();
    if (waiting.empty()) send();
    else if (!PendingOrder::Send(waiting, send)) return;
    OnRepairBaseStarted();
}

void OnRepairBaseStarted() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (std::exchange(base->CurrentBaseState, BaseController::BaseState::Normal) != BaseController::BaseState::Normal)
        doors::RootView::BaseComms()->RequestAttackReport();
}

}  // namespace qd::BaseOrders

namespace qd::BuildingOrder {

using BaseOrders::BuildingState, BaseOrders::sBuilding;

void OnMissingOffered() {
    if (sBuilding->State == BuildingState::IS_ORDERED) sBuilding->State = BuildingState::IS_ASKED_ABOUT;
}

void OnMissingAnswered(bool isBought) {
    if (sBuilding->State != BuildingState::IS_ASKED_ABOUT) return;
    sBuilding->State = BuildingState::NONE;
    if (isBought) BaseOrders::NoteBuildingOrder();
}

}  // namespace qd::BuildingOrder
