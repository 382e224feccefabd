#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/BuyBulkResourcesController.h"
#include "Game/Controllers/Base/Modules/ModuleStateManager.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

ModuleController::ModuleController() = default;
ModuleController::~ModuleController() = default;

void ModuleController::Init() {
    BaseGridPositionableController::Init();
    const Ref<Context> node = CurrentContext();
    node->Get("slots");
    node->SetItem("charging", -1);
    for (const char* key : {"health", "shieldHealth"}) node->SetItem(key, 1.f);
    node->SetItem("visstate", "idle");
    node->SetItem("hasBonusNode", 1);
    for (const char* key : {"powered", "minestate", "dps", "armor_health", "shield_health", "cargo_capacity", "mass",
             "totalHealth", "maxFleetMass", "lifeStealArmor_health", "phaseScreen_health", "phaseScreen_charge",
             "phaseScreen_drain", "labAvailable"})
        node->SetItem(key, 0);
    // a turret is unarmed until it gets a gun
    node->SetItem("isUnarmed", node->GetValueOrElse("type.category", "") == "turret" ? 1 : 0);
    ResetStateManager();
}

void ModuleController::ResetStateManager() {
    SafeDispose(mStateManager);
    if (!CurrentContext()) return;
    mStateManager = New<ModuleStateManager>(*this);
    Ref(mStateManager)->Start();
}

void ModuleController::Dispose() {
    SafeDispose(mStateManager);  // also frees the base's build queues that this building uses
    ForgetTimeTokenUsage();
    for (const EquipedComponent& entry : mEquipment.TakeAll()) entry.Component->OnUnequippedFrom(*this, entry.SlotId);
    BaseGridPositionableController::Dispose();
}

// ---- Properties ----

bool ModuleController::IsMineFieldNode() const {
    return CurrentContext() && Node().GetValueOrElse("type.category", "") == "minefield";
}

bool ModuleController::IsEmitter() const {
    return CurrentContext() && Node().GetValueOrElse("type.category", "") == "emitter";
}

float ModuleController::Health() const { return CurrentContext() ? Node().GetValueOrElse("health", 1.f) : 1; }

bool ModuleController::IsMaxLevel() const {
    if (!CurrentContext()) return false;
    const Context* next = Node().Exists("type.upgradesTo");
    return !next
        || (doors::RootView::FeatureState
            && next->GetValueOrElse("moduleVersion", -1)
                > doors::RootView::FeatureState(doors::RootView::FLAG_MODULE_VERSION));
}

// ---- Activity ----

std::string_view ModuleController::GetCurrentStateTag() const {
    const State* state = mStateManager ? mStateManager->CurrentState() : nullptr;
    return state ? state->Tag() : Text();
}

std::vector<std::string_view> ModuleController::GetAllActiveQueueNames() const {
    return mStateManager ? mStateManager->ModuleStateNames() : std::vector<Text>();
}

ProgressWithCostProcess* ModuleController::CurrentProcess() const {
    const ProgressState* state = mStateManager ? mStateManager->CurrentProgress() : nullptr;
    return state ? state->Process() : nullptr;
}

std::string_view ModuleController::ProgressFullContextStr() const {
    const ProgressState* state = mStateManager ? mStateManager->CurrentProgress() : nullptr;
    return state ? Text(state->ProcessFullContextString()) : Text();
}

std::string_view ModuleController::GetCurrentContextMenuState() const {
    const State* state = mStateManager ? mStateManager->CurrentState() : nullptr;
    if (state && IsPlacement() && state->Tag() == "idle") return "placed";
    return state ? state->GetCurrentContextMenuState() : Text();
}

void ModuleController::OnPlacementComplete() {
    BaseGridPositionableController::OnPlacementComplete();
    TriggerContextMenuStateChange();
}

void ModuleController::SetActiveProcessTag(Text tag) {
    mActiveProcessTag = tag;
    mStateTag.Set(mActiveProcessTag);
}

void ModuleController::DisableProgressCompleteAndReset(bool disabled) {
    if (const Ref<ModuleStateManager> manager = mStateManager) manager->DisableProgressCompleteAndReset(disabled);
}

void ModuleController::StateChanged() {
    TriggerContextMenuStateChange();
    mStateTag.Set(std::string(GetCurrentStateTag()));
    if (const Ref<BaseController> base = Controller()) base->NoteChange();
}

void ModuleController::TriggerContextMenuStateChange() {
    TriggerQueuedModuleChange();
    BaseGridPositionableController::TriggerContextMenuStateChange();
}

void ModuleController::TriggerQueuedModuleChange() { OnQueuedModuleChange.Raise(*this, GetCurrentStateTag()); }

Ref<ProgressProcess> ModuleController::MakeProduction() {
    return New<ProductionProcess>(CurrentContext(), FullContextStr());
}

void ModuleController::OnStartConstruction(ProgressState& state, Text queue) {
    if (const Ref<BaseController> base = Controller()) base->Queues().OnStartConstruction(*this, state, queue);
    if (CurrentContext() && TimeTokens::ShouldTimeTokenUsagePopupBeQueued(Node().GetValueOrElse("type.type", "")))
        QueueTimeTokensUsagePopup();
}

void ModuleController::OnStopConstruction(Text queue) {
    if (const Ref<BaseController> base = Controller()) base->Queues().OnStopConstruction(*this, queue);
}

// ---- Lines ----

const LineTable<ModuleController> ModuleController::LINES{
    // what the building is doing, such as upgrade, repair or prod
    {decltype(LINES)::On<&ModuleController::ResponseOnActivityLine>("a")},
    // the work ends in so many seconds
    {decltype(LINES)::On<&ModuleController::ResponseOnInstanceActivityAccelerated>("aa")},
    {decltype(LINES)::On<&ModuleController::ResponseOnInstanceActivityCancelled>("ac")},
    // how many allies have helped with the work, and how many seconds of it are free therefore
    {decltype(LINES)::On<&ModuleController::ResponseOnHelpLine>("h")},
    // how long the player gets something back for cancelling the work
    {decltype(LINES)::On<&ModuleController::ResponseOnRefundLine>("rf")},
    // puts a part into a slot of the building
    {decltype(LINES)::On<&ModuleController::ResponseOnInstancePropertyEquip>("e")},
};
const LineTable<ModuleController> ModuleController::EVENTS(
    {
        {decltype(EVENTS)::On<&ModuleController::ResponseOnUpgradeComplete>("uc")},
        // the parts that are reserved for the building: 12;34
        {decltype(EVENTS)::On<&ModuleController::ResponseOnPersistentComponents>("pcu")},
        // the player has recycled the building on another device
        {decltype(EVENTS)::On<&ModuleController::Dispose>("d")},
        {decltype(EVENTS)::On<&ModuleController::ResponseOnResearchComplete>("rc")},
        // the factory has finished the ship ID
        {decltype(EVENTS)::On<&ModuleController::ResponseOnConstructionComplete>("cc")},
    },
    2);

bool ModuleController::Dispatch(Tokens line) {
    return LINES.Dispatch(*this, line) || BaseGridPositionableController::Dispatch(line);
}

bool ModuleController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseGridPositionableController::DispatchEvent(line);
}

void ModuleController::OnPropertySet(Text name, const Value& value) {
    if (name == "spawnerTypes") {
        if (CurrentContext()) Node().SetPlainText("currentSpawners", value.Text().empty() ? "None" : value.Text());
        return;
    }
    int number = 0;
    if (name == "powered" && value.Read(number) && (number == 1) != mIsPowered) {
        mIsPowered = !mIsPowered;
        StateChanged();
        OnIsPoweredChanged.Raise(mIsPowered);
    }
    if (const Ref<ModuleStateManager> manager = mStateManager) manager->OnValue(name);
    BaseGridPositionableController::OnPropertySet(name, value);
}

void ModuleController::ResponseOnInstanceActivity(Text tag, double duration, double completed, bool paused) {
    if (completed == 0 && !paused) OnActivityBegun.Raise(tag);
    if (const Ref<ModuleStateManager> manager = mStateManager) manager->AddActivity(tag, duration, completed, paused);
    if (IsDisposed()) return;
    OnActivityStateChange.Raise(tag);
    if (mQueueTimeTokenUsagePopup && tag != "prod")
        MainThread::Post([self = WeakRef(this)] {
            if (const Ref<ModuleController> module = self.Hold()) module->SpawnTimeTokensUsagePopup();
        });
}

void ModuleController::ResponseOnInstanceActivityAccelerated(LineSubject, Text tag, int remaining) {
    if (const Ref<ModuleStateManager> manager = mStateManager) manager->AccelerateActivity(tag, remaining);
    OnActivityStateChange.Raise(tag);
}

void ModuleController::ResponseOnInstanceActivityCancelled(LineSubject, Text tag) {
    for (const auto& component : std::vector(mReservedComponents)) component->OnUnequippedFrom(*this, {});
    const Ref<ModuleStateManager> manager = mStateManager;
    // the construction was cancelled, so there is no building
    if (manager && tag == "build" && manager->Find(tag)) return Dispose();
    if (manager) manager->RemoveActivity(tag, ModuleStateManager::End::CANCELLED);
    OnActivityStateChange.Raise(tag);
}

void ModuleController::ResponseOnInstanceActivityHelp(Text tag, int helped, int time) {
    if (const Ref<ModuleStateManager> manager = mStateManager) manager->HelpActivity(tag, helped, time);
}

void ModuleController::ResponseOnInstanceRefund(double duration, double completed) {
    if (completed < 1 || mRefund.IsRunning())
        mRefund.Start(duration, completed, Call::Make<&ModuleController::OnRefundProcessExpired>(this));
}

void ModuleController::ResponseOnUpgradeComplete(LineSubject, Text oldType) {
    const Ref<Context> node = CurrentContext();
    const Ref<Context> type = node ? node->Exists("type") : nullptr;
    std::string present;
    if (!type || !type->TryGetValue("type", present)) return log.Error("Unable to compare current type");
    if (present != oldType) return;  // the building already has this upgrade
    const std::string next(type->GetRawValue("upgradesTo").Text());
    if (next.empty()) return log.Error("Received upgrade complete but nothing to upgrade to: ", oldType);
    node->SetItem("type", next);
    // Until the server sends this mine's own rate, the mine shows the usual rate of its type.
    if (Context* production = node->Exists("prod")) production->SetItem("hourly", node->GetValueOrElse("type.rate", 0));
    OnUpgraded.Raise();
}

void ModuleController::ResponseOnConstructionComplete(LineSubject, Text id) {
    ClientSettingsManager::Inst().AddHull(id);
    mReservedComponents.clear();
}

// ---- Orders ----

// Asks the server for a design of the building, which the player can then edit. `PendingOrder` blocks further orders
// until the answer comes, since a second design would delete the player's changes.
void ModuleController::EditModule() {
    PendingOrder::Send("design of " + Id(), [this] { Comms()->Edit(Id()); });
}

void ModuleController::RefitModule(bool instant) { Comms()->Accept(Id(), instant); }

void ModuleController::QueueTimeTokensUsagePopup() {
    ForgetTimeTokenUsage();
    mQueueTimeTokenUsagePopup = true;
    doors::RootView::OnActionDenied.Add<&ModuleController::ForgetTimeTokenUsage>(this);
    if (const Ref<BaseController> base = Controller())
        base->OnBulkPurchaseAccept.Add<&ModuleController::OnMissingOffered>(this);
    mTimeTokenUsageTimeout.Run(
        New<AnswerTimeout>(Call::Make<&ModuleController::OnTimeTokenUsageTimeout>(this), TIME_TOKEN_USAGE_TIMEOUT));
}

void ModuleController::ForgetTimeTokenUsage() {
    if (!std::exchange(mQueueTimeTokenUsagePopup, false)) return;
    mTimeTokenUsageTimeout.End();
    doors::RootView::OnActionDenied.Remove<&ModuleController::ForgetTimeTokenUsage>(this);
    if (const Ref<BaseController> base = Controller())
        base->OnBulkPurchaseAccept.Remove<&ModuleController::OnMissingOffered>(this);
}

// The player has answered the offer to buy the resources that were missing for an order. If they buy, the work begins
// later, and the offer to shorten it with time tokens has to wait for that.
void ModuleController::OnMissingOffered(bool isBought) {
    if (isBought) QueueTimeTokensUsagePopup();
    else ForgetTimeTokenUsage();
}

static void OfferTimeTokens(std::string_view place) { OpenDialog<TimeTokensUsageDialogInitData>(place); }

void ModuleController::SpawnTimeTokensUsagePopup() {
    // another activity that began in this frame may have called this function before
    if (IsDisposed() || !mQueueTimeTokenUsagePopup) return;
    ForgetTimeTokenUsage();
    if (TimeTokens::HasPlayerOpenedSomethingElse()) return;
    if (const Ref<BaseController> base = Controller(); base && CurrentContext()) {
        // A repair yard can repair a fleet and do other work at the same time. The time tokens are then offered for the
        // fleet's repair.
        const Context* process = CurrentContext();
        if (process->GetValueOrElse("type.tag", "") == TAG_REPAIR_YARD
            && process->GetValueOrElse("repairing.state", "None") != "None")
            process = Context::Root().Exists("instances.fleet." + ToText(process->GetValueOrElse("repairing.Id", -1)));
        base->Queues().UpdateActiveProcessRedirect(process, false);
    }
    OpenWhenPossible("timetokens", Call::Make<&OfferTimeTokens>(nullptr, FullContextStr()));
}

void ModuleController::OnTimeTokenUsageTimeout() {
    const Ref<BaseController> base = Controller();
    if (base && base->FindFirstObj<BuyBulkResourcesController>())
        return QueueTimeTokensUsagePopup();  // the player still has to answer the offer of the missing resources
    ForgetTimeTokenUsage();
    log.Error("TIMEOUT: Unable to queue TimeTokensUsagePopup");
    log.Remote("ERROR.ModuleController.TimeTokensUsagePopupTimeout",
        "Unable to queue TimeTokensUsagePopup as activity activation was not received within time limit");
}

}  // namespace qd
