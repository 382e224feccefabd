#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Meta/AttackRules.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/ContextMenu/TargetForce.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/WidgetDepths.h"

// The context menu as a whole. It is created once, and then shown for different targets and states.
namespace qd {

DESCRIBE(ContextMenuController)

// ---- Creating the menu ----

void ContextMenuController::Init(const MobileContextMenuParams& descriptor) {
    log.Info("Initialise Context Menu");
    InterfaceRoot::OnScreenResized.Add<&ContextMenuController::OnScreenResized>(this);
    Pointer::Shared().OnBeforePress.Add<&ContextMenuController::ResponseBeforePress>(this);
    Context::Root().Get("contextMenu")->SetItem("target", "");
    mContextButtonDescr = &descriptor;
    for (const auto& button : descriptor.GetButtonStates()) {
        ContextButton type{};
        if (!EnumValue(button.ButtonType, type)) {
            log.Error("There is no button ", button.ButtonType);
            continue;
        }
        for (const auto& state : button.DisabledStates) mButtonUpdateStates[type].Add(state.State.Name(), state.Reason);
    }
    const auto make = [&](const TemplateRef& content, ContextButton type) {
        const Template* made = content.Get() ? content.Get() : ContextButtonTemplate.Get();
        auto* button = made ? AddChild(*ContextButtonPool, *made).Get<ContextMenuButton>() : nullptr;
        DebugUtils::Assert(button, "There is no context button for ", EnumName(type));
        if (!button) return;
        button->Init(*this);
        button->SetButtonType(type);
    };
    for (int i = 0; i < 2 * MaxContextButtons; ++i) make(ContextButtonTemplate, ContextButton::Info);
    make(ContextInstantButtonTemplate, ContextButton::Instant);
    make(ContextHelpButtonTemplate, ContextButton::Alliance_Help);
    make(ContextAllianceButtonTemplate, ContextButton::Alliance);
    make(ContextRecallWaitRepairButtonTemplate, ContextButton::Recall_Wait_Repair);
    for (int kind = 0; kind < static_cast<int>(ExtraInfo::COUNT); ++kind)
        if (ContextMenuPanel* panel = PanelOf(static_cast<ExtraInfo>(kind))) panel->Init(*this);
    BindDispatchComponent->OnBindUpdateNoContext.Add<&ContextMenuController::OnContextMenuStateChange>(this);
    // bookmarks are part of the base, and the menu has a button for them
    doors::RootView::OnBaseChanged.Add<&ContextMenuController::OnContextMenuStateChange>(this);
    if (const Ref<BaseController> base = doors::RootView::Base())
        base->OnWarpGateClosed.Add<&ContextMenuController::OnContextMenuStateChange>(this);
    if (const Ref<FleetManager> fleets = doors::RootView::Fleets())
        fleets->OnFleetSelected.Add<&ContextMenuController::OnContextMenuStateChange>(this);
    Hide();
}

void ContextMenuController::OnZelDestroy() {
    SetCurrentSelectedController(nullptr);
    DialogController::OnZelDestroy();
}

ContextMenuPanel* ContextMenuController::PanelOf(ExtraInfo kind) const {
    switch (kind) {
        case ExtraInfo::Info: return PanelInfo.Get();
        case ExtraInfo::ProcessPanel: return PanelProcess.Get();
        case ExtraInfo::ResScanPanel: return m_PanelResScan.Get();
        case ExtraInfo::Loot: return m_PanelLoot.Get();
        case ExtraInfo::Coop: return m_PanelCoop.Get();
        case ExtraInfo::Repair: return m_PanelRepair.Get();
        default: return nullptr;
    }
}

// ---- The target of the menu ----

void ContextMenuController::SetController(ObjectController& target) {
    if (CurrentContextTarget() == &target) return Hide();
    if (const Ref<BaseController> base = doors::RootView::Base())
        base->Queues().UpdateActiveProcessRedirect(target.CurrentContext(), false);
    SetCurrentSelectedController(&target);
    mPlace.SetNeedsRoom(true);
    UpdateContextMenu();
    AskWhatItResists();
}

// Asks the server which kinds of damage the target resists. The answer is the same for a whole group of fleets. The
// menu shows it when it arrives.
void ContextMenuController::AskWhatItResists() {
    const Context* target = TargetNode();
    const std::string group = target ? target->GetValueOrElse("fleetTemplate.resistanceKey", "") : "";
    const Ref<BaseController> base = doors::RootView::Base();
    if (group.empty() || !base
        || Context::Root().Exists(fmt::format("{}.{}", BaseRequests::DAMAGE_RESISTANCE_PATH, group)))
        return;
    base->Requests().RequestDamageResistance(group, Call::Make<&ContextMenuController::OnContextMenuStateChange>(this));
}

void ContextMenuController::UpdateContextMenu() {
    if (const ObjectController* target = CurrentContextTarget())
        DisplayContextMenu(
            target->Path(), target->GetContextMenuTag(), std::string(target->GetCurrentContextMenuState()));
}

void ContextMenuController::SpawnCustomMenu(
    std::string_view tag, std::string_view state, std::string_view contextPath, const Vector2& place) {
    SetCurrentSelectedController(nullptr);
    mTriggerLocation = place;
    mPlace.SetNeedsRoom(true);
    DisplayContextMenu(contextPath, tag, state);
}

Vector2 ContextMenuController::ContextMenuTargetPoint() const {
    const auto* kept = dynamic_cast<const BookmarkController*>(CurrentContextTarget());
    return kept ? MapBookmarks::PlaceOf(*kept) : mTriggerLocation;
}

void ContextMenuController::SetCurrentSelectedController(ObjectController* target) {
    if (const Ref<ObjectController> old = mCurrentSelectedController.Hold()) {
        old->OnDisposed.Remove<&ContextMenuController::Hide>(this);
        old->OnContextMenuStateChange.Remove<&ContextMenuController::OnContextMenuStateChange>(this);
        if (auto* object = dynamic_cast<MetaObjectController*>(old.Get()))
            object->OnUpdateRelation.Remove<&ContextMenuController::OnContextMenuStateChange>(this);
        if (auto* module = dynamic_cast<ModuleController*>(old.Get())) {
            module->OnActivityStateChange.Remove<&ContextMenuController::OnActivityStateChange>(this);
            if (old.Get() != target && module->CurrentContext()) module->Node().ClearData("ledFor");
        }
    }
    mCurrentSelectedController = target;
    mPlace.FindNewPlace();
    if (CommonView* view = CommonView::Current()) view->Select(target);
    if (!target) return;
    Context::Root().SetItem("contextMenu.target", ">/" + target->FullContextStr());
    target->OnDisposed.Add<&ContextMenuController::Hide>(this);
    target->OnContextMenuStateChange.Add<&ContextMenuController::OnContextMenuStateChange>(this);
    if (auto* object = dynamic_cast<MetaObjectController*>(target))
        object->OnUpdateRelation.Add<&ContextMenuController::OnContextMenuStateChange>(this);
    if (auto* module = dynamic_cast<ModuleController*>(target))
        module->OnActivityStateChange.Add<&ContextMenuController::OnActivityStateChange>(this);
}

void ContextMenuController::OnActivityStateChange() {
    Refresh();
    mIsStale = true;
}

void ContextMenuController::Refresh() { MenuRoot->ForceFullRebind(); }

void ContextMenuController::Show() {
    Context::Root().SetItem("contextMenu.isVisible", 1);
    DialogController::Show();
}

void ContextMenuController::Hide() {
    if (Object().IsActive()) MisclickGuard::NoteClosed();
    Context::Root().SetItem("contextMenu.isVisible", 0);
    if (const Ref<FleetManager> fleets = doors::RootView::Fleets()) fleets->SetHasPendingEscort(false);
    SetCurrentSelectedController(nullptr);
    ClearContextMenu();
    InfoPanel->Reset();
    DialogController::Hide();
}

void ContextMenuController::OnScreenResized() { mPlace.SetNeedsRoom(Object().IsActiveInHierarchy()); }

std::string ContextMenuController::StateNow() const {
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    return std::string(target ? target->GetCurrentContextMenuState() : std::string_view(mCurrentState));
}

void ContextMenuController::OnLateFrame() {
    if (TimeManager::TimeFifthSecondPassed) {
        MarkAdvised();
        // a button may no longer fit, for example because the selected fleet has left the map
        for (const ContextMenuButton* button : ShownButtons()) mIsStale |= !HasHandler(button->ButtonType());
        mIsStale |= mReasons != Reasons();        // a disabled button may be possible now
        mIsStale |= mCurrentState != StateNow();  // for example, the fleet has been beaten
    }
    if (mIsStale) SwitchStateTo(StateNow());
    mPlace.Follow();
}

void ContextMenuController::ResponseBeforePress() {
    if (Object().IsActiveInHierarchy()) mPlace.ReturnForPress();
}

std::span<const Rect> ContextMenuController::Areas() {
    return Object().IsActiveInHierarchy() ? mPlace.Areas() : std::span<const Rect>();
}

// ---- Filling the menu ----

void ContextMenuController::ClearContextMenu() {
    mIsStale = mForceOpen = false;
    for (ContextMenuButton* button : ShownButtons()) ReturnToPool(*button);
    BindDispatchComponent->SetBindString({});
    MenuRoot->SetPath({});
    mCurrentContextStr.clear();
    InfoPanel->ClearVisibleObjects();
}

void ContextMenuController::DisplayContextMenu(
    std::string_view contextPath, std::string_view tag, std::string_view state) {
    ClearContextMenu();
    log.Info("Context Menu for ", tag, ":", state, ".  Target Context: ", contextPath);
    mCurrentContextStr = contextPath;
    mCurrentTag = tag;
    Context::Root().SetItem("contextMenu.tag", tag);
    MenuRoot->SetPath(contextPath);
    Fill(state);
    InfoPanel->OnPanelsLoaded(mForceOpen, mKeepOpen);
    if (const auto triggers = ScriptTriggerController::Current())
        triggers->TriggerMissionOnContextMenuDisplay(mCurrentSelectedController.Hold().Get());
}

void ContextMenuController::SwitchStateTo(std::string_view state) {
    if (state != mCurrentState) log.Info("Changing state to: ", state, ", Tag: ", mCurrentTag);
    // If the player has closed the panel with information, it stays closed until the state of the target changes.
    const bool isClosed = state == mCurrentState && mForceOpen && !InfoPanel->IsOpen()
        && !InfoPanel->VisibleChildren().empty();
    mForceOpen = false;
    const int height = InfoPanel->FinalHeight();
    Fill(state);
    InfoPanel->OnPanelsLoaded(mForceOpen && !isClosed, mKeepOpen);
    // A higher panel needs more room below the target, so the view may have to move.
    if (InfoPanel->FinalHeight() > height) mPlace.SetNeedsRoom(true);
}

// Writes to the data tree what the selected fleet can do with the target.
void ContextMenuController::CompareWithFleet() const {
    const auto* target = dynamic_cast<const MetaObjectController*>(CurrentContextTarget());
    const Ref<const ProxyFleet> selected = SelectedFleet();
    if (FleetBindPath) FleetBindPath->SetPath(selected ? selected->Path() : std::string());
    AttackRules::UpdateLevelDiffContextState(SelectedFleet(), target);
    AttackRules::UpdateValidTargetContextState(SelectedFleet(), target);
    ShowTargetForce(target, SelectedFleet());
    if (const auto* base = dynamic_cast<const PlanetBaseController*>(target)) base->UpdateLeaderBoardScoreContext();
}

// The text for the target's level. A wreck has no level, so for a wreck the text only says what it is.
std::string_view ContextMenuController::LevelText() const {
    if (mCurrentTag == "PlayerFleet" && mCurrentState == "empty") return "-";
    // a building that is being placed has no contents yet, so only its level is shown
    if (mCurrentState == "placed") return "[/s.context_menu_level]";
    return mCurrentState.starts_with("destroyed") ? "[/s.map_wreck]"
                                                  : mContextButtonDescr->GetTitleDetails(mCurrentTag).Level;
}

// Shows the target's name. If the target is a gate, also writes to the data tree where it leads and whether it will
// close soon.
void ContextMenuController::DescribeTarget() const {
    const auto* gate = dynamic_cast<const SectorWarpGateController*>(mCurrentSelectedController.Hold().Get());
    Context::Root().SetItem("meta.contextMenu.staticDestId",
        gate && gate->IsStatic() ? gate->StaticDestId() : SectorWarpGateController::NONE);
    Context::Root().SetItem("meta.contextMenu.staticDest", "");
    Context::Root().SetItem(
        "meta.contextMenu.currentSelectedWarpGateDestId", gate ? gate->DestId() : SectorWarpGateController::NONE);
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    if (events && gate && gate->IsStatic()) events->UpdateWarpGateMaintenanceTimer(gate->StaticDestId());
    const bool isInMaintenance = events && gate && events->IsSectorInMaintenance(gate->StaticDestId());
    Context::Root().SetItem("meta.contextMenu.maintenance", isInMaintenance ? "[/s.map_gate_maintenance]" : "");
    const bool closes = gate && gate->Node().GetValueOrElse("masterSector.warpGateCloseCounter.rem", 0.f) > 0;
    Context::Root().SetItem("meta.contextMenu.gateCloses", closes ? "[/s.map_gate_info]" : "");
    TitleLabel->SetText(
        gate ? MapBookmarks::NameOf(*gate) : std::string(mContextButtonDescr->GetTitleDetails(mCurrentTag).Title));
}

void ContextMenuController::Fill(std::string_view stateName) {
    mCurrentState = stateName;
    DescribeTarget();
    LevelLabel->SetText(LevelText());
    CompareWithFleet();
    const State* state = mContextButtonDescr->GetDataForState(mCurrentTag, stateName);
    const std::vector<ContextButton> kinds = state ? KindsOf(*state) : std::vector<ContextButton>();
    for (ContextMenuButton* button : ShownButtons())
        if (std::ranges::find(kinds, button->ButtonType()) == kinds.end()) ReturnToPool(*button);
    mIsFilling = true;
    AddPanels(state);
    AddButtons(state, kinds);
    mIsFilling = mIsStale = false;
    const bool hasInfo = !InfoPanel->VisibleChildren().empty();
    const auto isSeen = [](const ContextMenuButton* button) { return button->Object().IsActive(); };
    // If there are too many buttons, removes the one that opens the information. The information is open from the start
    // then.
    const bool isFull = std::cmp_greater(std::ranges::count_if(ShownButtons(), isSeen), SLOTS);
    if (!hasInfo || isFull) RemoveButton(ContextButton::Info);
    // On maps the information is always open, since the player needs it to decide.
    if (hasInfo && dynamic_cast<const MetaObjectController*>(CurrentContextTarget())) mForceOpen = true;
    ArrangeButtons();
    MarkAdvised();
    mReasons = Reasons();
}

void ContextMenuController::AddPanels(const State* state) {
    InfoPanel->MarkPanelsAsDirty();
    PanelInfo->LightClear();
    if (state && !state->Process.empty()) {
        int texts = 0;
        for (const auto& row : state->Process) {
            if (row.Type == "text") PanelProcess->SetLabel(texts++, row.Value, row.Dynamic, row.Context);
            else PanelProcess->SetImage(row.Atlas, row.Value);
        }
        InfoPanel->AddPanel(*PanelProcess, true);
    } else if (state && !state->Info.empty()) {
        AddInfoRows(*state);
        if (PanelInfo->GetHeight() > 0) InfoPanel->AddPanel(*PanelInfo, true);
    }
    if (state)
        for (const std::string& name : state->Panels) {
            ExtraInfo kind{};
            ContextMenuPanel* panel = ParseKind(name, kind) ? PanelOf(kind) : nullptr;
            if (!panel) continue;
            InfoPanel->AddPanel(*panel);
            if (kind == ExtraInfo::Coop || kind == ExtraInfo::Repair) mForceOpen = true;
        }
    InfoPanel->CleanPanels();
}

void ContextMenuController::AddInfoRows(const State& state) {
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    if (!target) return;
    const Context& node = target->Node();
    const auto isShown = [&node](const auto& row) {
        bool isIncomplete = false;
        if (row.hideInfoPanelIfValueInvalid)
            node.Process(row.Dynamic && !row.Context.empty() ? row.Context : row.Value, isIncomplete);
        return !isIncomplete && !Trimmed(node.Process(row.Value)).empty();
    };
    const auto last = std::ranges::find_if(state.Info.rbegin(), state.Info.rend(), isShown);
    for (const auto& row : state.Info)
        if (isShown(row))
            PanelInfo->SetLabel(row.Value + (&row == &*last ? HintsFor(node, state) : ""), row.Dynamic, row.Context);
}

std::string ContextMenuController::HintsFor(const Context& target, const State& state) const {
    std::string hints;
    if (FleetKind::IsMenuOfUnownedFleet(mCurrentTag) && target.GetValueOrElse("health.cur", 1.0f) > 0) {
        if (const std::string resists = GameContextUtils::GetResistanceString(target); !resists.empty())
            hints += "\n" + resists;
        if (target.GetValueOrElse("isBlitzable", 0) == 1)
            hints += "\n" + target.Process("[/s.blitzable_fleet_description]");
    }
    const bool canAttack = std::ranges::find(state.Buttons, "Attack") != state.Buttons.end();
    if (canAttack && Context::Root().GetValueOrElse("meta.contextMenu.fleetCommanderXPGain", 0) > 0)
        hints += "\n" + Context::Root().Process("[/s.fleet_commander_xp_gain_description]");
    return hints;
}

void ContextMenuController::AddLabelText(
    std::string_view text, bool isDynamic, std::string_view contextPath, bool forceOpen) {
    PanelInfo->SetLabel(text, isDynamic, contextPath, ContextMenuInfoPanel::Kind::REASON);
    InfoPanel->AddPanel(*PanelInfo, true);
    mForceOpen |= forceOpen;
}

}  // namespace qd
