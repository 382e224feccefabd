#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/AttackRules.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Data/DefinitionCreation.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/DisplayPart.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Depths.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// One of the player's fleets fights there, too.
static bool IsPlayerCombat(const ObjectController* target) {
    const auto* object = dynamic_cast<const MetaObjectController*>(target);
    return object && object->IsInBattle() && object->Controller()->Battles().GetFirstPlayerBattleObject(object);
}

DESCRIBE(ContextMenuAdditionalElement)
DESCRIBE(ContextMenuController)

template <class E> static bool ParseKind(std::string_view name, E& kind) {
    const auto found = std::ranges::find_if(
        ENUM_NAMES<E>, [&](std::string_view each) { return !each.empty() && EqualIgnoringCase(each, name); });
    return found != ENUM_NAMES<E>.end() && EnumValue(*found, kind);
}

// Those that exist once. They want the player to see what is going on.
static bool HasOwnButton(ContextButton type) {
    return type == ContextButton::Instant || type == ContextButton::Alliance_Help || type == ContextButton::Alliance
        || type == ContextButton::Recall_Wait_Repair;
}

// ---- Making it ----

void ContextMenuController::Init(const MobileContextMenuParams& descriptor) {
    log.Info("Initialise Context Menu");
    InterfaceRoot::OnScreenResized.Add<&ContextMenuController::OnScreenResized>(this);
    Context::Root().Get("contextMenu")->SetItem("target", "");
    mContextButtonDescr = &descriptor;
    for (const auto& button : descriptor.GetButtonStates()) {
        ContextButton type{};
        if (!EnumValue(button.ButtonType, type)) log.Error("There is no button ", button.ButtonType);
        else
            for (const auto& state : button.DisabledStates)
                mButtonUpdateStates[type].Add(state.State.Name(), state.Reason);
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

const ContextMenuButton::Look* ContextMenuController::LookOf(ContextButton type) const {
    const auto found = std::ranges::find(m_ButtonLooks, type, &ContextMenuButton::Look::ButtonType);
    return found == m_ButtonLooks.end() ? nullptr : &*found;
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

// ---- Whose menu it is ----

void ContextMenuController::SetController(ObjectController& target) {
    if (CurrentContextTarget() == &target) return Hide();
    if (const Ref<BaseController> base = doors::RootView::Base())
        base->Queues().UpdateActiveProcessRedirect(target.CurrentContext(), false);
    SetCurrentSelectedController(&target);
    mNeedsRoom = true;
    UpdateContextMenu();
}

void ContextMenuController::UpdateContextMenu() {
    if (const ObjectController* target = CurrentContextTarget())
        DisplayContextMenu("/" + target->FullContextStr(), target->GetContextMenuTag(),
            std::string(target->GetCurrentContextMenuState()));
}

void ContextMenuController::SpawnCustomMenu(
    std::string_view tag, std::string_view state, std::string_view contextPath, const Vector2& place) {
    SetCurrentSelectedController(nullptr);
    mTriggerLocation = place;
    mNeedsRoom = true;
    DisplayContextMenu(contextPath, tag, state);
}

void ContextMenuController::SetCurrentSelectedController(ObjectController* target) {
    if (const Ref<ObjectController> old = mCurrentSelectedController.Hold()) {
        old->OnDisposed.Remove<&ContextMenuController::Hide>(this);
        old->OnContextMenuStateChange.Remove<&ContextMenuController::OnContextMenuStateChange>(this);
        if (auto* module = dynamic_cast<ModuleController*>(old.Get()))
            module->OnActivityStateChange.Remove<&ContextMenuController::OnActivityStateChange>(this);
    }
    mCurrentSelectedController = target;
    mLastPos.reset();
    mLeftBehind = {};
    // who has the menu is chosen, and nothing else
    if (CommonView* view = CommonView::Current()) view->Select(target);
    if (!target) return;
    Context::Root().SetItem("contextMenu.target", ">/" + target->FullContextStr());
    target->OnDisposed.Add<&ContextMenuController::Hide>(this);
    target->OnContextMenuStateChange.Add<&ContextMenuController::OnContextMenuStateChange>(this);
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
    Context::Root().SetItem("contextMenu.isVisible", 0);
    SetCurrentSelectedController(nullptr);
    ClearContextMenu();
    InfoPanel->Reset();
    DialogController::Hide();
}

// ---- Filling it ----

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
    const auto* gate = dynamic_cast<const SectorWarpGateController*>(mCurrentSelectedController.Hold().Get());
    Context::Root().SetItem("meta.contextMenu.staticDestId",
        gate && gate->IsStatic() ? gate->StaticDestId() : SectorWarpGateController::NONE);
    Context::Root().SetItem("meta.contextMenu.staticDest", "");
    Context::Root().SetItem(
        "meta.contextMenu.currentSelectedWarpGateDestId", gate ? gate->DestId() : SectorWarpGateController::NONE);
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    if (events && gate && gate->IsStatic()) events->UpdateWarpGateMaintenanceTimer(gate->StaticDestId());
    mCurrentContextStr = contextPath;
    mCurrentTag = tag;
    MenuRoot->SetPath(contextPath);
    const auto details = mContextButtonDescr->GetTitleDetails(tag);
    TitleLabel->SetText(details.Title);
    LevelLabel->SetText(tag == "PlayerFleet" && state == "empty" ? "-" : details.Level);
    Fill(state);
    InfoPanel->OnPanelsLoaded(mForceOpen, mKeepOpen);
    if (const auto triggers = ScriptTriggerController::Current())
        triggers->TriggerMissionOnContextMenuDisplay(mCurrentSelectedController.Hold().Get());
}

void ContextMenuController::SwitchStateTo(std::string_view state) {
    if (state != mCurrentState) log.Info("Changing state to: ", state, ", Tag: ", mCurrentTag);
    // What the player has closed stays closed while nothing else happens.
    const bool isClosed = state == mCurrentState && mForceOpen && !InfoPanel->IsOpen();
    mForceOpen = false;
    const int height = InfoPanel->FinalHeight();
    Fill(state);
    InfoPanel->OnPanelsLoaded(mForceOpen && !isClosed, mKeepOpen);
    mNeedsRoom |= InfoPanel->FinalHeight() > height;  // or its buttons would lie over the target
}

// What the selected fleet could do with the target: whether their levels fit, and what its commander would learn.
void ContextMenuController::CompareWithFleet() const {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const auto* target = dynamic_cast<const MetaObjectController*>(CurrentContextTarget());
    AttackRules::UpdateLevelDiffContextState(fleets ? fleets->CurrentSelectedFleet() : nullptr, target);
    AttackRules::UpdateValidTargetContextState(fleets ? fleets->CurrentSelectedFleet() : nullptr, target);
}

// The same from whatever was shown before: buttons that stay are kept, since a finger may be on one.
void ContextMenuController::Fill(std::string_view stateName) {
    mCurrentState = stateName;
    CompareWithFleet();
    const State* state = mContextButtonDescr->GetDataForState(mCurrentTag, stateName);
    const std::vector<ContextButton> kinds = state ? KindsOf(*state) : std::vector<ContextButton>();
    for (ContextMenuButton* button : ShownButtons())
        if (std::ranges::find(kinds, button->ButtonType()) == kinds.end()) ReturnToPool(*button);
    mIsFilling = true;
    AddPanels(state);
    std::string binds;
    for (size_t i = 0; i < kinds.size(); ++i) {
        ContextMenuButton* button = Find(kinds[i]);
        if (!button) button = AddButton(kinds[i]);
        if (!button) continue;
        button->Object().SetIndex(std::min(i, ContextButtonContainer->Children().size() - 1));
        const auto own = std::ranges::find(
            state->DynamicButtons, EnumName(kinds[i]), &MobileContextMenuParams::DynamicButton::Type);
        button->SetUpdateStates(own == state->DynamicButtons.end() ? nullptr : &own->UpdateStates);
        ApplyFleetModifier(*button);
        mForceOpen |= HasOwnButton(kinds[i]) && kinds[i] != ContextButton::Alliance;
        if (const auto common = mButtonUpdateStates.find(kinds[i]); common != mButtonUpdateStates.end())
            ConditionList::AddBinds(binds, common->second.Binds());
    }
    const auto saysOnly = [](ContextButton type) {
        return type == ContextButton::Info || type == ContextButton::Dispose;
    };
    // there is nothing to do here: it says why
    if (!kinds.empty() && std::ranges::all_of(kinds, saysOnly)) mForceOpen = true;
    BindDispatchComponent->SetBindString(binds);
    mIsFilling = mIsStale = false;
    ArrangeButtons();
    MarkAdvised();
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
        InfoPanel->AddPanel(*PanelInfo, true);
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
    for (const auto& row : state.Info) {
        bool isIncomplete = false;
        if (row.hideInfoPanelIfValueInvalid)
            node.Process(row.Dynamic && !row.Context.empty() ? row.Context : row.Value, isIncomplete);
        if (isIncomplete) continue;
        std::string text = row.Value;
        if (&row == &state.Info.back()) {
            if (mCurrentTag == "Ivra" && node.GetValueOrElse("health.cur", 1.0f) > 0) {
                if (const std::string resists = GameContextUtils::GetResistanceString(node); !resists.empty())
                    text += "\n" + resists;
                if (node.GetValueOrElse("isBlitzable", 0) == 1)
                    text += "\n" + node.Process("[/s.blitzable_fleet_description]");
            }
            const bool canAttack = std::ranges::find(state.Buttons, "Attack") != state.Buttons.end();
            if (canAttack && Context::Root().GetValueOrElse("meta.contextMenu.fleetCommanderXPGain", 0) > 0)
                text += "\n" + Context::Root().Process("[/s.fleet_commander_xp_gain_description]");
        }
        PanelInfo->SetLabel(text, row.Dynamic, row.Context);
    }
}

void ContextMenuController::AddLabelText(
    std::string_view text, bool isDynamic, std::string_view contextPath, bool forceOpen) {
    PanelInfo->SetLabel(text, isDynamic, contextPath);
    InfoPanel->AddPanel(*PanelInfo, true);
    mForceOpen |= forceOpen;
}

// ---- Buttons ----

static bool IsBaseDamaged() {
    const Ref<BaseController> base = doors::RootView::Base();
    return base && base->FindObj<ModuleController>([](const ModuleController& module) {
        return module.CurrentContext() && !module.IsPlacement() && module.Health() < 1;
    });
}

// On maps, a button that nobody answers yet isn't offered.
bool ContextMenuController::IsAnswered(ContextButton type) const {
    const Ref<ObjectController> target = CurrentContextTarget();
    if (!target) return PlaceActions::Find(type);
    return type == ContextButton::Info || !dynamic_cast<const MetaObjectController*>(target.Get())
        || MenuActionList::Knows(*target, type);
}

std::vector<ContextButton> ContextMenuController::KindsOf(const State& state) const {
    std::vector<ContextButton> kinds;
    for (const std::string& name : state.Buttons) {
        ContextButton type{};
        if (!ParseKind(name, type) || !LookOf(type)) {
            log.Error("The context menu has no button ", name);
            continue;
        }
        if (type == ContextButton::Repair_All && !IsBaseDamaged()) continue;
        const Context* target = CurrentContextTarget() ? CurrentContextTarget()->CurrentContext() : nullptr;
        // nothing fits into it
        if (type == ContextButton::Manage && target && target->GetValueOrElse("type.slots", "").empty()) continue;
        if (type == ContextButton::Alliance
            && doors::RootView::FeatureState(GameFeatureController::FLAG_ALLIANCES) == 0)
            continue;
        if (type == ContextButton::View && IsPlayerCombat(CurrentContextTarget())) type = ContextButton::Join;
        if (!IsAnswered(type)) continue;
        if (std::ranges::find(kinds, type) == kinds.end()) kinds.push_back(type);
    }
    return kinds;
}

std::vector<ContextMenuButton*> ContextMenuController::ShownButtons() const {
    std::vector<ContextMenuButton*> buttons;
    for (const Ref<SceneObject>& object : ContextButtonContainer->Children())
        if (auto* button = object->Get<ContextMenuButton>()) buttons.push_back(button);
    return buttons;
}

ContextMenuButton* ContextMenuController::Find(ContextButton type) const {
    const std::vector<ContextMenuButton*> buttons = ShownButtons();
    const auto found = std::ranges::find(buttons, type, &ContextMenuButton::ButtonType);
    return found == buttons.end() ? nullptr : *found;
}

std::string ContextMenuController::MonitorLabel(const Context* target) {
    return target && target->GetValueOrElse("monitoring", 0) != 0 ? "[/s.contextbutton_removemonitor]"
                                                                  : "[/s.contextbutton_monitor]";
}

ContextMenuButton* ContextMenuController::AddButton(ContextButton type) {
    ContextMenuButton* button = nullptr;
    for (const Ref<SceneObject>& object : ContextButtonPool->Children()) {
        auto* idle = object->Get<ContextMenuButton>();
        if (idle && (HasOwnButton(type) ? idle->ButtonType() == type : !HasOwnButton(idle->ButtonType())))
            button = idle;
        if (button) break;
    }
    if (!button) return log.Error("No context button is left for ", EnumName(type)), nullptr;
    button->Object().SetParent(ContextButtonContainer.Get(), Keep::LOCAL_PLACE);
    button->SetButtonType(type);
    button->SetLabel(type == ContextButton::Monitor
            ? MonitorLabel(CurrentContextTarget() ? CurrentContextTarget()->CurrentContext() : nullptr)
            : LookOf(type)->DisplayName);
    return button;
}

void ContextMenuController::ReturnToPool(ContextMenuButton& button) {
    button.SetUpdateStates(nullptr);
    button.EnableBreadcrumb(false);
    button.Object().SetParent(ContextButtonPool.Get(), Keep::LOCAL_PLACE);
}

void ContextMenuController::RemoveButton(ContextButton type) {
    if (ContextMenuButton* button = Find(type)) ReturnToPool(*button);
}

// What holds for a button in all menus. The conditions look at the building, else at the fleet that would do it.
void ContextMenuController::ApplyFleetModifier(ContextMenuButton& button) {
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    const PlaceAction* ofPlace = target ? nullptr : PlaceActions::Find(button.ButtonType());
    const std::string reason = target ? MenuActionList::WhyNot(*target, button.ButtonType())
        : ofPlace && ofPlace->WhyNot  ? ofPlace->WhyNot(mTriggerLocation)
                                      : "";
    if (!reason.empty()) {
        button.EnableButton(false);
        return AddLabelText(reason, true, target ? "/" + target->FullContextStr() : "", true);
    }
    const auto conditions = mButtonUpdateStates.find(button.ButtonType());
    if (conditions == mButtonUpdateStates.end()) return;
    Ref<ObjectController> subject = dynamic_cast<ModuleController*>(CurrentContextTarget());
    if (const Ref<FleetManager> fleets = doors::RootView::Fleets(); !subject && fleets)
        subject = fleets->CurrentSelectedFleet();
    if (!subject) return button.EnableButton(false);
    const std::string* condition = conditions->second.FirstReason(subject->Node());
    button.ShowButton(!condition || !condition->empty(), ContextMenuButton::Owner::Menu);
    if (!condition) return button.EnableButton(true);
    if (condition->empty()) return;
    button.EnableButton(false);
    AddLabelText(*condition, true, "/" + subject->FullContextStr(), true);
}

// What could be begun here for the mission that the display shows.
static std::string MissionAdviceFor(const Context& target) {
    const std::string wanted = Context::Root().GetValueOrElse("hud.missionTarget", ""),
                      tag = target.GetValueOrElse("type.tag", "");
    if (!wanted.empty() && target.GetValueOrElse("type.upgradesTo.type", "") == wanted) return "upgrade";
    if (const Context* item = wanted.empty() ? nullptr : Context::Root().Exists("objects." + wanted)) {
        const std::string kind = item->GetValueOrElse("tag", "");
        if (kind == "Tech" && item->GetValueOrElse("techType", "") == target.GetValueOrElse("type.techType", "none"))
            return "research";
        if (kind == "Hull" && tag == BaseNames::TAG_SHIPFACTORY)
            return std::string(BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION);
        if (kind == "Consumable" && tag == BaseNames::TAG_WORKSHOP) return std::string(BaseNames::BUILD_QUEUE_CRAFTING);
        if (IsModuleTag(kind) && tag == BaseNames::TAG_OUTPOST) return std::string(BaseNames::BUILD_QUEUE_BUILD);
        if (item->GetValueOrElse("filter", "") == "Component" && target.GetValueOrElse("type.category", "") == "turret")
            return std::string(BaseNames::BUILD_QUEUE_EDIT);
    }
    return "";
}

static bool Follows(ContextButton type, std::string_view advice) {
    using enum ContextButton;
    static constexpr std::pair<std::string_view, ContextButton> WAYS[] = {{BaseQueueAgent::CTA_UPGRADE, Upgrade},
        {BaseNames::BUILD_QUEUE_BUILD, Construct}, {BaseNames::BUILD_QUEUE_EDIT, Manage},
        {BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION, Build}, {BaseNames::BUILD_QUEUE_CRAFTING, Craft},
        {"research", Research}, {"research", Research_Ship}, {"research", Research_Tech}, {"research", Research_Weapon},
        {"research", Research_Base_Officer}};
    return !advice.empty() && std::ranges::any_of(WAYS, [&](const auto& way) {
        return way.second == type && advice.starts_with(way.first);
    });
}

// The main one, or what the mission wants, in the middle; slot 0 to its left, the others to its right without gaps, but
// so that their words don't touch.
void ContextMenuController::ArrangeButtons() {
    constexpr float BESIDE_MAIN = 102, BESIDE = 94, BETWEEN_WORDS = 16;
    std::array<ContextMenuButton*, SLOTS> bySlot{};
    for (ContextMenuButton* button : ShownButtons())
        if (const auto slot = static_cast<size_t>(LookOf(button->ButtonType())->Order);
            button->Object().IsActive() && slot < SLOTS)
            bySlot[slot] = button;
    ContextMenuButton* main = Find(ContextButton::Instant);
    for (const size_t slot : {2, 1, 3, 0})
        if ((!main || !main->Object().IsActive())
            && !(bySlot[slot] && bySlot[slot]->ButtonType() == ContextButton::Dispose))
            main = bySlot[slot];
    const Context* target = CurrentContextTarget() ? CurrentContextTarget()->CurrentContext() : nullptr;
    const std::string advice = target ? MissionAdviceFor(*target) : "";
    for (ContextMenuButton* button : bySlot)
        if (button && Follows(button->ButtonType(), advice)) main = button;
    float right = 0, word = 0;  // of the last one on the right
    for (const size_t slot : {0, 2, 1, 3}) {
        ContextMenuButton* button = bySlot[slot];
        if (!button) continue;
        const bool isMain = button == main;
        button->SetLook(*LookOf(button->ButtonType()), isMain);
        if (!isMain && slot != 0) {
            const float lastWord = std::exchange(word, button->LabelWidth());
            right += right == 0 ? BESIDE_MAIN : std::max(BESIDE, (lastWord + word) / 2 + BETWEEN_WORDS);
        }
        button->Object().SetLocalPosition({isMain ? 0 : slot == 0 ? -BESIDE_MAIN : right, 0, 0});
    }
    mReach = right + BESIDE_MAIN / 2;
}

void ContextMenuController::MarkAdvised() const {
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    std::string advice = target && target->CurrentContext() ? MissionAdviceFor(target->Node()) : "";
    // what the queues have room for
    if (advice.empty() && target && target->CurrentContext())
        advice = target->Node().GetValueOrElse("queueRecommendation", "");
    const Ref<ScriptTriggerController> triggers = ScriptTriggerController::Current();
    const auto leadsToLesson = [&](ContextButton type) {
        const std::string code = triggers ? triggers->GetContextMenuBreadcrumbScriptCode(target.Get(), EnumName(type))
                                          : "";
        return !code.empty() && triggers->HasCompletedTechDepends(code) && triggers->HasCompletedVisualDepends(code);
    };
    for (ContextMenuButton* button : ShownButtons())
        button->EnableBreadcrumb(Follows(button->ButtonType(), advice) || leadsToLesson(button->ButtonType()));
}

// ---- Each frame ----

void ContextMenuController::OnLateFrame() {
    if (TimeManager::TimeFifthSecondPassed) MarkAdvised();
    if (mIsStale) {
        const Ref<ObjectController> target = mCurrentSelectedController.Hold();
        SwitchStateTo(target ? std::string(target->GetCurrentContextMenuState()) : std::string(mCurrentState));
    }
    FollowTarget();
}

static constexpr float HEADING = 56, ROW = 148;  // how high the name is, and the buttons with their words

void ContextMenuController::StandBesideTab(const Rect& tab, const Vector2& screen) {
    constexpr float GAP = 16, LEFT_OF_MAIN = 160;
    if (tab.width > 0 && tab.Center().x < 0) {  // those at the lower left have room above them
        const float x = std::max(tab.Center().x, screen.x * -0.5f + LEFT_OF_MAIN);
        m_Actions->SetLocalPosition({x, tab.Max().y + GAP + ROW + static_cast<float>(InfoPanel->FinalHeight()), 0});
        return m_Heading->SetLocalPosition(m_Actions->LocalPosition());
    }
    const float lowest = screen.y * -0.5f + m_MarginMin.y + ROW + static_cast<float>(InfoPanel->FinalHeight()),
                x = std::min(tab.x, screen.x / 2) - mReach - GAP, highest = Highest(x) - HEADING;
    m_Actions->SetLocalPosition({x, std::clamp(tab.Center().y + ROW / 2, lowest, std::max(lowest, highest)), 0});
    m_Heading->SetLocalPosition(m_Actions->LocalPosition());
}

Rect ContextMenuController::ActionsArea() const {
    const Vector3& place = m_Actions->LocalPosition();
    return Object().IsActiveInHierarchy() ? Rect{place.x - mReach, place.y - ROW, 2 * mReach, ROW} : Rect();
}

// Where the name may end whose middle is there: what lies along the upper edge of the screen stays to be read.
float ContextMenuController::Highest(float x) const {
    constexpr float BESIDE = 4, BELOW = 8;
    float half = 0, highest = InterfaceRoot::Of(Object())->Size().y / 2 - m_MarginMax.y;
    for (const auto& line : {TitleLabel, LevelLabel})
        if (auto* label = line->Object().Get<Label>(); label && !label->ProcessedText().empty())
            half = std::max(half, std::abs(label->PositionOf(0).x));
    for (const Rect& part : DisplayPart::Seen())
        if (part.Center().y > 0 && part.x < x + half + BESIDE && part.Max().x > x - half - BESIDE)
            highest = std::min(highest, part.y - BELOW);
    return highest;
}

// Fleets fly on while the player's finger is on its way to a button: the menu moves with the view, and not with them.
void ContextMenuController::StayBehind(const ICommonView& view, const Vector2& target) {
    const std::optional<Vector2> now = view.OnScreen(target), before = view.OnScreen(mLastPos.value_or(target));
    if (!now || !before) return;
    const bool isFollowed = distance(*now, mLastPixel) < distance(*before, mLastPixel);  // by the camera
    if (mLastPos && !isFollowed) mLeftBehind += *before - *now;
    mLastPos = target;
    mLastPixel = *now;
}

// The name stands above the target and the buttons below, as far as the screen and what else is on it let them.
void ContextMenuController::FollowTarget() {
    ICommonView* view = ICommonView::Current();
    const ScrollCamera* scroll = view ? view->GetScrollCamera() : nullptr;
    const InterfaceRoot* root = InterfaceRoot::Of(Object());
    if (!scroll || !root) return;
    const ControllerEntities* entities = ControllerEntities::Current();
    const ObjectController* target = CurrentContextTarget();
    const ControlledEntity* entity = target && entities ? entities->GetEntityFromController(*target) : nullptr;
    const auto* kept = dynamic_cast<const BookmarkController*>(target);
    // No picture shows it, such as a fleet in its dock.
    if (target && !entity && !kept)
        return StandBesideTab(doors::Hud::TabOf(*target).value_or(Rect{0, 0, 0, 0}), root->Size());
    std::optional<Rect> seen = entity ? view->OnScreen(*entity) : std::nullopt;
    if (const auto place = entity ? std::nullopt
                                  : view->OnScreen(kept ? MapBookmarks::PlaceOf(*kept) : mTriggerLocation))
        seen = Rect::Between(*place, *place);
    if (!seen) return;
    if (entity && dynamic_cast<const MetaObjectController*>(target)) StayBehind(*view, entity->Pos());
    seen->x += mLeftBehind.x, seen->y += mLeftBehind.y;
    const auto inUnits = [](const Vector2& pixel) {
        return Vector2(WidgetHelper::WidgetScreenSpaceToWorld({pixel, 0}));
    };
    const Vector2 low = inUnits(seen->Min()), high = inUnits(seen->Max());

    constexpr float HALF_WIDTH = 160;
    const float below = ROW + static_cast<float>(InfoPanel->FinalHeight()), top = high.y;
    const Vector2 from = root->Size() * -0.5f + m_MarginMin;
    Vector2 to = root->Size() * 0.5f - m_MarginMax;
    const float x = std::clamp(
        (low.x + high.x) / 2, from.x + HALF_WIDTH, std::max(from.x + HALF_WIDTH, to.x - HALF_WIDTH - 94));
    to.y = Highest(x);
    const float actions = std::clamp(low.y, from.y + below, std::max(from.y + below, to.y - HEADING));
    const float heading = std::clamp(top, actions, std::max(actions, to.y - HEADING));
    m_Actions->SetLocalPosition({x, actions, 0});
    m_Heading->SetLocalPosition({x, heading, 0});
    // the view may be on its way there
    const bool isAtRest = distance(std::exchange(mLastPlace, low), low) < 0.5f && !scroll->IsLerping();
    if (!isAtRest || !std::exchange(mNeedsRoom, false)) return;
    // for its name, and for its buttons
    const float down = std::min(to.y - HEADING - top, 0.f), up = from.y + below - low.y;
    const Vector2 missing(x - (low.x + high.x) / 2, std::max(down, up));
    if (length(missing) >= 1) view->ScrollBy(missing / root->UnitsPerPixel(), seen->Center(), 0.3f);
}

// ---- What is pressed ----

std::array<ContextMenuButton*, ContextMenuController::SLOTS> ContextMenuController::GetCurrentButtonsInSlotOrder()
    const {
    std::array<ContextMenuButton*, SLOTS> buttons{};
    for (ContextMenuButton* button : ShownButtons())
        if (const auto slot = static_cast<size_t>(LookOf(button->ButtonType())->Order);
            slot < SLOTS && button->Object().IsActiveInHierarchy() && button->IsEnabled())
            buttons[slot] = button;
    return buttons;
}

void ContextMenuController::SetButtonActionIgnored(ContextButton type, bool isIgnored) {
    if (isIgnored) return mIgnoreButtons.push_back(type);
    if (const auto found = std::ranges::find(mIgnoreButtons, type); found != mIgnoreButtons.end())
        mIgnoreButtons.erase(found);
}

static bool KeepsMenuOpen(ContextButton type) {
    using enum ContextButton;
    constexpr ContextButton KINDS[] = {Instant, Cancel, Repair, Escort, View_Blueprints, Alliance_Help, Monitor};
    return std::ranges::find(KINDS, type) != std::end(KINDS);
}

bool ContextMenuController::TriggerContextMenuButton(ContextMenuButton& button) {
    const ContextButton type = button.ButtonType();
    if (std::ranges::find(mIgnoreButtons, type) != mIgnoreButtons.end() || !button.Object().IsActiveInHierarchy())
        return false;
    if (const auto triggers = ScriptTriggerController::Current())
        triggers->OnContextMenuClick(mCurrentSelectedController.Hold().Get(), type);
    if (type == ContextButton::Info) {
        InfoPanel->Toggle();
        mKeepOpen = mNeedsRoom = InfoPanel->IsOpen();
        return false;
    }
    if (!button.IsEnabled()) return false;
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    OnContextMenuClick.Raise(target.Get(), type);
    // it may have opened on another one meanwhile
    if (!KeepsMenuOpen(type) && CurrentContextTarget() == target.Get()) Hide();
    return true;
}

bool ContextMenuController::PerformPrimaryInteraction() {
    using enum ContextButton;

    struct Row {
        std::string_view Tags;
        std::initializer_list<ContextButton> Buttons;
    };

    static const Row DEFAULT_ACTIONS[] = {
        {"Asteroid Artifact Complex Bookmark", {Move}},
        {"Planet", {Enter}},
        {"PlayerBase", {Recall}},
        {"EnemyBase EnemyFleet MiningOutpost", {Attack}},
        {"PlayerFleet", {Escort}},
        {"Ivra", {Attack, Collect, Steal_Cargo}},
        {"BlackMarket GeneralStore", {Dock}},
        {"WarpGate AlienWarpGate SolarMiningWarpGate RedAltairianWarpGate LiberatusWarpGate AstralBaronyWarpGate BloodRebellionWarpGate "
         "QuantumEnforcersWarpGate UnknownSpaceWarpGate ExpeditionaryWarpGate GuardianWarpGate SaprophyteWarpGate CorsairWarpGate "
         "DSXenoWarpGate DSAXISWarpGate DSMarauderWarpGate DSAltairianWarpGate DSUmbraWarpGate DSZovazuderWarpGate DSSpectreWarpGate "
         "DSLiberatusWarpGate DSAstralBaronyWarpGate DSBloodRebellionWarpGate DSQuantumEnforcersWarpGate DSUnknownSpaceWarpGate "
         "DSExpeditionaryWarpGate DSGuardianWarpGate DSSaprophyteWarpGate DSCorsairWarpGate",
            {Enter}},
    };
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    if (!target) return false;
    const std::string tag = target->GetContextMenuTag();
    const auto row = std::ranges::find_if(DEFAULT_ACTIONS, [&](const Row& each) {
        const auto tags = Split(each.Tags, ' ');
        return std::ranges::find(tags, tag) != std::end(tags);
    });
    if (row == std::end(DEFAULT_ACTIONS)) return log.Error("No Primary Function for ", tag), false;
    const auto* fleet = dynamic_cast<const MetaFleetController*>(target.Get());
    if (fleet && fleet->IsInCoopBattle() && (fleet->IsLeader() || tag == FleetKind::CONTEXT_IVRA) && m_PanelCoop)
        return m_PanelCoop->Press();
    if (fleet && tag == FleetKind::CONTEXT_ENEMY_FLEET && fleet->IsAlliedWithLocalPlayer() && !ShownButtons().empty()) {
        OnContextMenuClick.Raise(target.Get(), Escort);
        return true;
    }
    for (const ContextMenuButton* button : ShownButtons()) {
        if (std::ranges::find(row->Buttons, button->ButtonType()) == row->Buttons.end() || !button->IsEnabled())
            continue;
        OnContextMenuClick.Raise(target.Get(), button->ButtonType());
        return true;
    }
    return false;
}

bool ContextMenuController::TriggerContextMenuFromKey(int action) {
    constexpr int FIRST = 60;  // of the keys for the four slots
    if (!Object().IsActiveInHierarchy()) return false;
    const auto buttons = GetCurrentButtonsInSlotOrder();
    const auto is = [&](size_t slot, ContextButton type) {
        return buttons[slot] && buttons[slot]->ButtonType() == type;
    };
    if (action >= FIRST && action < FIRST + static_cast<int>(SLOTS)) {
        const auto slot = static_cast<size_t>(action - FIRST);
        const bool isShared = (slot == 1 && is(1, ContextButton::Instant))
            || (slot == 2 && (is(2, ContextButton::Alliance_Help) || (!buttons[2] && is(1, ContextButton::Instant))));
        if (isShared) return PressInstantOrHelp(buttons);
        if (buttons[slot]) return TriggerContextMenuButton(*buttons[slot]);
    }
    for (const WeakRef<ContextMenuPanel>& panel : std::vector(InfoPanel->VisibleChildren()))
        if (panel->Object().IsActiveInHierarchy() && panel->TriggerContextMenuFromKey(action)) return true;
    return false;
}

// Friends help for nothing. A key never spends coins.
bool ContextMenuController::PressInstantOrHelp(const std::array<ContextMenuButton*, SLOTS>& buttons) {
    if (!buttons[1] || buttons[1]->ButtonType() != ContextButton::Instant) return false;
    if (buttons[2] && buttons[2]->ButtonType() == ContextButton::Alliance_Help)
        return TriggerContextMenuButton(*buttons[2]);
    const Context* target = mCurrentContextStr.empty() ? nullptr : Context::Root().Exists(mCurrentContextStr);
    return target && target->GetValueOrElse("activeProcess.instCost", -1) == 0 && TriggerContextMenuButton(*buttons[1]);
}

}  // namespace qd
