#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Doors/ContextButton.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/EnumNames.h"
#include "Platform/Widgets/InputLock.h"

namespace qd {

constexpr std::string_view SCRIPT_TRIGGERS = "scriptTriggers", ACTIVE_SCRIPT_ID_CONTEXT = "activeId";

const LineTable<ScriptTriggerController> ScriptTriggerController::EVENTS(
    {
        // the player has completed this lesson
        {decltype(EVENTS)::On<&ScriptTriggerController::ResponseOnComplete>("stc")},
    },
    2);

static std::vector<std::string> ListIn(const Context& type, std::string_view key) {
    std::vector<std::string> items;
    const std::string list = type.GetValueOrElse(key, "");
    for (const std::string_view item : Split(list, ','))
        if (!item.empty()) items.emplace_back(item);
    return items;
}

static std::string TypeText(const ObjectController* object, std::string_view key) {
    const Context* node = object ? object->CurrentContext() : nullptr;
    return node ? node->GetValueOrElse("type." + std::string(key), "") : std::string();
}

ScriptTriggerController::ScriptTriggerController() = default;
ScriptTriggerController::~ScriptTriggerController() = default;

Ref<ScriptTriggerController> ScriptTriggerController::Current() {
    return MainInBase<ScriptTriggerController>(BaseNames::TAG_SCRIPT_TRIGGER_SYS);
}

bool ScriptTriggerController::Start(Text key) {
    const Ref<ScriptTriggerController> triggers = Current();
    return triggers && triggers->Trigger(key);
}

void ScriptTriggerController::Init() {
    BaseObjectController::Init();
    Node().SetItem(ACTIVE_SCRIPT_ID_CONTEXT, "");
    Comms()->RequestTutorialVersion();
    if (const Context* all = Context::Root().Exists(SCRIPT_TRIGGERS))
        for (const Text key : all->Keys())
            if (const Context* type = all->Exists(key)) AddTrigger(key, *type);
    UIManager::Inst().OnDialogTagLoaded.Add<&ScriptTriggerController::OnUIEvent>(this);
    Controller()->OnTutorialVersionRecieved.Add<&ScriptTriggerController::OnTutorialVersionReceived>(this);
    mRequirementWatcher = New<RequirementWatcher>(*this);
    mRequirementWatcher->RecreateBinds();
}

void ScriptTriggerController::AddTrigger(Text key, const Context& type) {
    const std::string name(key), dialog = type.GetValueOrElse("triggerOnUIManagerLoad", ""),
                                 tech = type.GetValueOrElse("techDepends", "");
    if (!dialog.empty()) mDialogTriggers.emplace_back(dialog, name);
    if (!Trimmed(tech).empty()) mTechDepends.emplace(name, TechDepends(tech));

    std::vector<std::string> types;
    if (ContextButton button; EnumValue(type.GetValueOrElse("triggerOnContextMenuClick", ""), button)) {
        types = ListIn(type, "contextMenuControllerTypes");
        mClickTriggers.push_back({button, type.GetValueOrElse("contextMenuControllerTag", ""), types, name});
    }
    if (const int isOnModule = type.GetValueOrElse("showBreadcrumbOnModule", -1); isOnModule >= 0)
        for (const std::string& button : ListIn(type, "breadcrumbContextMenuButton"))
            if (!Trimmed(button).empty())
                mBreadcrumbs.emplace_back(std::string(Trimmed(button)),
                    Breadcrumb{type.GetValueOrElse("breadcrumbModuleCategory", ""), types, name, isOnModule != 0,
                        type.GetValueOrElse("contextMenuIconIgnoresModuleRestriction", 0) != 0});

    Context& node = *Node().Get("triggers." + name);
    node.SetItem("type", ">!/" + std::string(SCRIPT_TRIGGERS) + "." + name);
    node.SetItem("code", name);
    node.SetItem("state", 1);  // 1: the lesson is done, unless the server sends another state
    node.SetItem("animate", 0);
    node.SetItem("techComplete", HasCompletedTechDepends(key) ? 1 : 0);
}

void ScriptTriggerController::Dispose() {
    if (IsDisposed()) return;
    SafeDispose(mRequirementWatcher);
    StopWaiting();
    BaseObjectController::Dispose();
}

// ---- Values and events from the server ----

void ScriptTriggerController::OnPropertySet(Text name, const Value& value) {
    if (name == ACTIVE_SCRIPT_ID_CONTEXT) {
        if (IsTriggerRunning()) StopWaiting();  // the lesson's script has begun, and locks the interface itself
        // An open popup may ask whether to skip the script that has just ended.
        UIManager::Inst().CloseDialogWithTag(doors::Popups::GetGenericPopupTag(SKIP_QUESTION));
    }
    BaseObjectController::OnPropertySet(name, value);
    if (name.starts_with("triggers.")) OnTriggersChanged.Raise();
}

void ScriptTriggerController::MarkTriggerAsComplete(Text code) {
    Context* trigger = TriggerNode(code);
    if (trigger && trigger->GetValueOrElse("type.repeatable", 0) == 0) trigger->SetItem("state", 1);
    OnTriggersChanged.Raise();
}

std::string ScriptTriggerController::ActiveTrigger() const {
    return CurrentContext() ? Node().GetValueOrElse(ACTIVE_SCRIPT_ID_CONTEXT, "") : std::string();
}

// ---- Starting a lesson ----

bool ScriptTriggerController::Trigger(Text key) {
    const Context* trigger = IsDisposed() ? nullptr : TriggerNode(key);
    const Ref<BaseGatewayConnection> comms = Controller() ? Controller()->BaseComms() : nullptr;
    if (!trigger || !comms || trigger->GetValueOrElse("state", 1) == 1 || IsTriggerRunning()
        || !HasCompletedTechDepends(key) || !IsTutorialValid(key))
        return false;
    // another script was requested, and hasn't begun yet
    if (mRevertLockedInput && InputLock::LockUIInput) return false;
    DebugUtils::Assert(!InputLock::LockUIInput, "UI Input is locked by something else before triggering a script");
    if (!InputLock::LockUIInput) LockInput();
    log.Info("Requesting script trigger: ", key, ", UI Locked: ", InputLock::LockUIInput);
    comms->Trigger(Id(), key);
    return true;
}

void ScriptTriggerController::LockInput() {
    StopWaiting();
    InputLock::LockUIInput = true;
    mRevertLockedInput = New<AnswerTimeout>(
        Call::Make<&ScriptTriggerController::OnStartScriptTimeout>(this), START_SCRIPT_TIMEOUT);
}

void ScriptTriggerController::StopWaiting() {
    if (!mRevertLockedInput) return;
    mRevertLockedInput = nullptr;
    InputLock::LockUIInput = false;
}

void ScriptTriggerController::OnStartScriptTimeout() {
    log.Error("UI Has been locked, but a tutorial script never started, cancelling input lock");
    InputLock::LockUIInput = false;
    mRevertLockedInput = nullptr;
}

void ScriptTriggerController::Cancel(Text key) {
    const Context* trigger = IsDisposed() ? nullptr : TriggerNode(key);
    const Ref<BaseGatewayConnection> comms = Controller() ? Controller()->BaseComms() : nullptr;
    if (trigger && trigger->GetValueOrElse("state", -1) != -1 && comms) comms->Command(Id(), 'c', key);
}

// ---- Which lessons the player can do ----

bool ScriptTriggerController::IsTriggerPendingCompletion(Text key) const {
    const Context* trigger = key.empty() || IsDisposed() || !IsTutorialValid(key) ? nullptr : TriggerNode(key);
    return trigger && trigger->GetValueOrElse("state", 1) == 0;
}

bool ScriptTriggerController::IsTutorialValid(Text key) const {
    const Context* type = Context::Root().Exists(std::string(SCRIPT_TRIGGERS) + "." + std::string(key));
    return !type
        || (type->GetValueOrElse("minVersion", std::numeric_limits<int>::max()) <= mTutorialVersion
            && mTutorialVersion <= type->GetValueOrElse("maxVersion", 0));
}

bool ScriptTriggerController::HasCompletedTechDepends(Text key) const {
    const auto found = mTechDepends.find(key);
    const Context* objects = Context::Root().Exists("objects");
    return found == mTechDepends.end() || (objects && found->second.IsCompleted(*objects));
}

std::string ScriptTriggerController::RequirementWatcher::GetBindString() const {
    std::string binds;
    for (const auto& [key, depends] : mOwner->mTechDepends) binds += depends.GetBindString();
    return binds;
}

void ScriptTriggerController::UpdateTech() {
    for (const auto& [key, depends] : mTechDepends)
        if (Context* trigger = TriggerNode(key)) trigger->SetItem("techComplete", HasCompletedTechDepends(key) ? 1 : 0);
}

const MissionsController* ScriptTriggerController::Missions() const {
    return Controller() ? Controller()->FindFirstObj<MissionsController>() : nullptr;
}

bool ScriptTriggerController::HasCompletedVisualDepends(Text key) const {
    const Context* trigger = TriggerNode(key);
    const std::string list = trigger ? trigger->GetValueOrElse("type.visualDepends", "") : std::string();
    const MissionsController* missions = Missions();
    return std::ranges::none_of(Split(list, ','), [&](Text need) {
        if (!need.starts_with("MIS_")) return IsTriggerPendingCompletion(need);
        const Context* mission = missions ? missions->Mission(need) : nullptr;
        return missions && !(mission && MissionsController::IsMissionUnclaimed(*mission));
    });
}

// ---- Actions of the player that may start a lesson ----

void ScriptTriggerController::OnUIEvent(Text tag) {
    for (const auto& [dialog, key] : mDialogTriggers)
        if (dialog == tag && CheckSpecialConditions(key, nullptr) && Trigger(key)) return;
}

void ScriptTriggerController::OnContextMenuClick(ObjectController* selected, ContextButton button) {
    const std::string kind = selected && selected->CurrentContext() ? selected->Kind() : std::string(),
                      type = TypeText(selected, "type");
    for (const ClickTrigger& click : mClickTriggers) {
        const bool fits = click.Button == button && (click.Kind.empty() || click.Kind == kind)
            && (click.Types.empty() || std::ranges::find(click.Types, type) != click.Types.end());
        if (fits && CheckSpecialConditions(click.Key, selected) && Trigger(click.Key)) return;
    }
}

void ScriptTriggerController::TriggerMissionOnContextMenuDisplay(ObjectController* object) {
    const Context* all = Context::Root().Exists(SCRIPT_TRIGGERS);
    if (!all || !object || !object->CurrentContext()) return;
    const std::string type = TypeText(object, "type"), tag = TypeText(object, "tag");
    for (const Text key : all->Keys()) {
        const std::string wanted = all->GetValueOrElse(std::string(key) + ".triggerOnContextMenuDisplay", "N/A");
        if ((wanted == type || wanted == tag) && CheckSpecialConditions(key, object) && Trigger(key)) return;
    }
}

// ---- Marks that lead to lessons ----

bool ScriptTriggerController::Matches(const Breadcrumb& crumb, Text category, Text type, Place place) const {
    if ((place == Place::MODULE && !crumb.ShowOnModule) || !IsTriggerPendingCompletion(crumb.Key)) return false;
    return (crumb.IgnoresModule && place == Place::BUTTON)
        || (!crumb.ModuleCategory.empty() && crumb.ModuleCategory == category)
        || (!type.empty() && std::ranges::find(crumb.Types, type) != crumb.Types.end());
}

std::string ScriptTriggerController::GetContextMenuBreadcrumbScriptCode(ObjectController* object, Text buttonName) {
    if (!object || !object->CurrentContext()) return {};
    const std::string category = TypeText(object, "category"), type = TypeText(object, "type");
    const auto found = std::ranges::find_if(mBreadcrumbs,
        [&](const auto& row) { return row.first == buttonName && Matches(row.second, category, type, Place::BUTTON); });
    return found != mBreadcrumbs.end() && CheckSpecialConditions(found->second.Key, object) ? found->second.Key
                                                                                            : std::string();
}

bool ScriptTriggerController::HasActiveContextMenuBreadcrumb(ObjectController* object) {
    if (!object || object->IsDisposed() || !object->CurrentContext()) return false;
    const std::string category = TypeText(object, "category"), type = TypeText(object, "type");
    return std::ranges::any_of(mBreadcrumbs, [&](const auto& row) {
        return Matches(row.second, category, type, Place::BUTTON_OF_MODULE)
            && CheckSpecialConditions(row.second.Key, object) && HasCompletedTechDepends(row.second.Key);
    });
}

std::vector<std::string> ScriptTriggerController::GetModuleBreadcrumbScriptCodes(const ModuleController& module) const {
    const std::string category = TypeText(&module, "category"), type = TypeText(&module, "type");
    std::vector<std::string> codes;
    if (category.empty() || type.empty()) return codes;
    for (const auto& [button, crumb] : mBreadcrumbs)
        if (Matches(crumb, category, type, Place::MODULE) && std::ranges::find(codes, crumb.Key) == codes.end())
            codes.push_back(crumb.Key);
    return codes;
}

bool ScriptTriggerController::IsLessonAt(ModuleController& module) {
    return std::ranges::any_of(GetModuleBreadcrumbScriptCodes(module), [&](const std::string& code) {
        return HasCompletedTechDepends(code) && HasCompletedVisualDepends(code)
            && CheckSpecialConditions(code, &module);
    });
}

// ---- Conditions of single triggers ----

bool ScriptTriggerController::CheckSpecialConditions(Text code, ObjectController* target) {
    static constexpr struct {
        Text Code;
        bool (ScriptTriggerController::*Holds)(ObjectController*);
    } CONDITIONS[] = {{"CS3", &ScriptTriggerController::PrepareFirstBuildOfShip},
        {"RM2", &ScriptTriggerController::IsTurretWithoutGun}, {"LS_GUNS", &ScriptTriggerController::NeedsGun},
        {"DA1", &ScriptTriggerController::IsDepositEmpty}, {"WS1", &ScriptTriggerController::HasFirstBox}};

    const auto* found = std::ranges::find(CONDITIONS, code, [](const auto& row) { return row.Code; });
    return found == std::end(CONDITIONS) || (!IsDisposed() && Controller() && (this->*found->Holds)(target));
}

// Prepares the lesson about building the first ship. Returns whether the lesson may begin. A player who has already put
// another gun into a ship of this type doesn't need the lesson, so it is marked as done.
bool ScriptTriggerController::PrepareFirstBuildOfShip(ObjectController*) {
    constexpr Text HULL = "HUL_REB_LBR_MET_02", GUN = "WEA_REB_HUL_SPE_01_01";
    const Ref<BaseController> base = Controller();
    for (const Ref<BaseShipController>& ship : base->FindAllObjectsOf<BaseShipController>()) {
        if (!ship->IsAvailableShip() || ship->ShipType() != HULL) continue;
        for (const EquipedComponent& part : ship->Equipment())
            if (const std::string type = TypeNameOf(part);
                part.SlotId.starts_with("LB_") && !type.empty() && type != GUN) {
                base->BaseComms()->RequestPreventTutorialTrigger(Id(), "CS3");
                MarkTriggerAsComplete("CS3");
                return false;
            }
    }
    const auto* factory = base->GetMainBaseObject(BaseNames::TAG_SHIPFACTORY);
    const auto stateOf = [&](Text key) {
        const Context* trigger = TriggerNode(key);
        return trigger ? trigger->GetValueOrElse("state", -1) : -1;
    };
    if (factory && doors::Hud::IsCurrentContextTarget(*factory)
        && UIManager::Inst().CurrentOpenDialog() != "Ship Factory" && HasCompletedTechDepends("CS3")
        && stateOf("CS2") == 1 && stateOf("CS3") == 0 && !IsTriggerRunning())
        base->BaseComms()->ClearTemplateHull(HULL);  // the lesson begins with an empty design
    const auto* hull = base->FindObj<BaseShipController>(
        [&](BaseShipController& ship) { return !ship.IsAvailableShip() && ship.ShipType() == HULL; });
    return !hull || std::ranges::any_of(hull->Equipment(), [](const EquipedComponent& part) {
        return part.SlotId.starts_with("LB_0");
    });
}

bool ScriptTriggerController::IsTurretWithoutGun(ObjectController* target) {
    const auto* module = dynamic_cast<ModuleController*>(target);
    const Context& root = Context::Root();
    if (!module || module->IsDisposed() || root.GetValueOrElse("buildqueues.edit.type", "") != "none"
        || root.GetValueOrElse("buildqueues.build.type", "") == "MOD_REB_DEF_01")
        return false;
    const auto gun = std::ranges::find(module->EquipedComponents(), "DC_00", &EquipedComponent::SlotId);
    return gun == module->EquipedComponents().end() || TypeNameOf(*gun) != "WEA_REB_MOD_GRA_01_01";
}

bool ScriptTriggerController::NeedsGun(ObjectController* target) {
    const Context* module = target && !target->IsDisposed() ? target->CurrentContext() : nullptr;
    return module && module->GetValueOrElse("isUnarmed", 0) != 0;
}

bool ScriptTriggerController::IsDepositEmpty(ObjectController* target) {
    const ViewType view = doors::RootView::CurrentViewType();
    if (view != ViewType::Base && view != ViewType::None) return false;
    if (const auto* deposit = dynamic_cast<BonusNodeController*>(target))
        return !deposit->IsDisposed() && deposit->Node().GetValueOrElse("depleted", 0) == 1;
    const MissionsController* missions = Missions();
    const Context* mission = missions ? missions->Mission("MIS_CON_RES_07") : nullptr;
    return mission && MissionsController::IsMissionUnclaimed(*mission);
}

bool ScriptTriggerController::HasFirstBox(ObjectController*) {
    return Controller()->FindObj<MysteryBoxController>(
        [](MysteryBoxController& box) { return TypeText(&box, "type") == "BOX_MISS_01"; });
}

}  // namespace qd
