#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Controllers/Meta/MetaSpawnerController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Meta/Stance.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/ContextMenuAdvice.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Platform/Base/TypeInfo.h"
#include <ranges>

// Which buttons the menu has, which of them may be pressed, and how they stand side by side.
namespace qd {

// Actions whose button has a template of its own. There is only one such button for each.
static bool HasOwnButton(ContextButton type) {
    return type == ContextButton::Instant || type == ContextButton::Alliance_Help || type == ContextButton::Alliance
        || type == ContextButton::Recall_Wait_Repair;
}

static bool CanBecome(ContextButton idle, ContextButton type) {
    return HasOwnButton(type) ? idle == type : !HasOwnButton(idle);
}

// Whether one of the player's fleets takes part in the target's battle. That fleet may be the target itself.
static bool IsPlayerCombat(const ObjectController* target) {
    if (const auto* fleet = dynamic_cast<const ProxyFleet*>(target))
        return fleet->FleetInCombat() || (fleet->BaseFleet() && fleet->BaseFleet()->IsInCustomCombat());
    const auto* object = dynamic_cast<const MetaObjectController*>(target);
    return object && object->IsInBattle() && object->Controller()->Battles().GetFirstPlayerBattleObject(object);
}

static bool IsKept(const ObjectController* target) {
    if (const auto* fleet = dynamic_cast<const MetaFleetController*>(target)) {
        const Ref<BookmarkTagController> tag = BookmarkTagController::Target();
        return tag && tag->Type() == fleet->FleetTemplate();
    }
    const auto* object = dynamic_cast<const MetaObjectController*>(target);
    return object && MapBookmarks::Of(*object);
}

const ContextMenuButton::Look* ContextMenuController::LookOf(ContextButton type) const {
    const auto found = std::ranges::find(m_ButtonLooks, type, &ContextMenuButton::Look::ButtonType);
    return found == m_ButtonLooks.end() ? nullptr : &*found;
}

const Context* ContextMenuController::TargetNode() const {
    const ObjectController* target = CurrentContextTarget();
    return target ? target->CurrentContext() : nullptr;
}

static bool IsBaseDamaged() {
    return FindInBase<ModuleController>([](const ModuleController& module) {
        return module.CurrentContext() && !module.IsPlacement() && module.Health() < 1;
    });
}

// On maps, a button is offered only if there is code that handles it.
bool ContextMenuController::IsAnswered(ContextButton type) const {
    const Ref<ObjectController> target = CurrentContextTarget();
    if (!target) return PlaceActions::Find(type);
    return type == ContextButton::Info || !dynamic_cast<const MetaObjectController*>(target.Get())
        || MenuActionList::Knows(*target, type);
}

static bool HasAlliance(const Context* who) { return who && who->GetValueOrElse("allianceId", "0") != "0"; }

static bool AreAlliancesOpen() { return doors::RootView::FeatureState(GameFeatureController::FLAG_ALLIANCES) != 0; }

// The alliance button shows the target's alliance, or invites a player without one into the player's own.
static bool HasAllianceButton(const Context* target) {
    constexpr int FIRST_PLAYER = 1000;  // smaller ids belong to the game
    const Context* own = Context::Root().Exists("instances.base.BaseAlliance");
    int player = 0;
    const bool isPlayer = target && FromText(target->GetValueOrElse("playerId", ""), player) && player >= FIRST_PLAYER;
    const bool mayInvite = HasAlliance(own) && isPlayer;
    return AreAlliancesOpen() && (HasAlliance(target) || mayInvite);
}

static bool IsInSight(const ProxyFleet& fleet) {
    return fleet.MapID() > 0 && fleet.MapID() == doors::Views::CurrentMapId();
}

static bool IsFriendsFlagship(const MetaFleetController& fleet) {
    return !fleet.IsOwnedByLocalPlayer() && fleet.IsAlliedWithLocalPlayer() && fleet.GetFlagship().MaxEscorts > 0;
}

// Whether a button makes sense for the place where the target is. "View" is for fleets that aren't in sight, "Escort"
// for fleets that are, and "Recall" for a selected fleet that isn't in its base.
static bool FitsPlace(ContextButton type, const ObjectController* target) {
    const auto* seen = dynamic_cast<const MetaFleetController*>(target);
    if (seen && type == ContextButton::View) return seen->IsInBattle();
    const bool isFriends = seen && IsFriendsFlagship(*seen);
    if (isFriends && type == ContextButton::Alliance) return false;  // the fleet's alliance is the player's own
    if (seen && type == ContextButton::Escort && !seen->IsOwnedByLocalPlayer()) return isFriends;
    const auto* fleet = dynamic_cast<const ProxyFleet*>(target);
    if (fleet && !fleet->FleetInCombat() && type == ContextButton::View) return !IsInSight(*fleet);
    if (fleet && type == ContextButton::Escort) return IsInSight(*fleet);
    const auto* market = dynamic_cast<const MetaMarketController*>(target);
    if (market && type == ContextButton::Dock) return !FleetDockedAt(*market);  // also if other fleets are docked there
    if (market && type == ContextButton::Undock) return FleetDockedAt(*market);
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    // While the player chooses which fleet to escort, the other buttons are hidden, as that fleet may be behind them.
    const bool isOwn = fleet || (seen && seen->IsOwnedByLocalPlayer());
    if (isOwn && type != ContextButton::Escort && fleets && fleets->HasPendingEscort()) return false;
    const Ref<const ProxyFleet> selected = fleets ? fleets->CurrentSelectedFleet() : nullptr;
    const bool isRecall = type == ContextButton::Recall && dynamic_cast<const PlanetBaseController*>(target);
    return !isRecall || (selected && selected->IsOut());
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
        const Context* target = TargetNode();
        const bool isWithoutSlots = target && target->GetValueOrElse("type.slots", "").empty();
        if (type == ContextButton::Manage && isWithoutSlots) continue;
        if (type == ContextButton::Alliance && !HasAllianceButton(TargetNode())) continue;
        if (type == ContextButton::Alliance_Help && !AreAlliancesOpen()) continue;
        if (type == ContextButton::View && IsPlayerCombat(CurrentContextTarget())) type = ContextButton::Join;
        if ((type == ContextButton::Add_Bookmark || type == ContextButton::Tag) && IsKept(CurrentContextTarget()))
            type = ContextButton::Dispose_Bookmark;
        if (!IsAnswered(type) || !FitsPlace(type, CurrentContextTarget())) continue;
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

// The label of a button. Some targets have a more exact label, or one for the opposite action, such as "remove" in
// place of "add".
std::string ContextMenuController::LabelOf(ContextButton type) const {
    const ObjectController* target = CurrentContextTarget();
    const Context* node = TargetNode();
    if (type == ContextButton::Monitor && node && node->GetValueOrElse("monitoring", 0) != 0)
        return "[/s.contextbutton_removemonitor]";
    if (type == ContextButton::Alliance && !HasAlliance(node)) return "[/s.contextbutton_invite]";
    if (type == ContextButton::Move && dynamic_cast<const PlanetAsteroidController*>(target))
        return "[/s.context_menu_dig]";
    if (type == ContextButton::View && dynamic_cast<const MetaMarketController*>(target))
        return "[/s.context_menu_trade]";
    if (type == ContextButton::Dispose && dynamic_cast<const ModuleController*>(target)) return "[/s.module_recycle]";
    return LookOf(type)->DisplayName;
}

// Adds the buttons of a state, in their order. Buttons that are there already are kept, since a finger may be on one.
void ContextMenuController::AddButtons(const State* state, const std::vector<ContextButton>& kinds) {
    std::string binds;  // the values that the buttons' conditions read
    for (size_t i = 0; i < kinds.size(); ++i) {
        const ContextButton type = kinds[i];
        ContextMenuButton* button = Find(type);
        if (!button) button = AddButton(type);
        if (!button) continue;
        button->SetLabel(LabelOf(type));
        button->Object().SetIndex(std::min(i, ContextButtonContainer->Children().size() - 1));
        const auto own = std::ranges::find(
            state->DynamicButtons, EnumName(type), &MobileContextMenuParams::DynamicButton::Type);
        button->SetUpdateStates(own == state->DynamicButtons.end() ? nullptr : &own->UpdateStates);
        ApplyFleetModifier(*button);
        // Such a button is for work that is going on. The information opens, as it describes this work.
        if (HasOwnButton(type) && type != ContextButton::Alliance) mForceOpen = true;
        if (const auto common = mButtonUpdateStates.find(type); common != mButtonUpdateStates.end())
            ConditionList::AddBinds(binds, common->second.Binds());
    }
    const auto isNoDeed = [](ContextButton type) {
        return type == ContextButton::Info || type == ContextButton::Dispose;
    };
    // nothing can be done here: the information says why
    if (!kinds.empty() && std::ranges::all_of(kinds, isNoDeed)) mForceOpen = true;
    BindDispatchComponent->SetBindString(binds);
}

ContextMenuButton* ContextMenuController::AddButton(ContextButton type) {
    ContextMenuButton* button = nullptr;
    for (const Ref<SceneObject>& object : ContextButtonPool->Children()) {
        auto* idle = object->Get<ContextMenuButton>();
        if (!idle || !CanBecome(idle->ButtonType(), type)) continue;
        button = idle;
        break;
    }
    if (!button) {
        log.Error("No context button is left for ", EnumName(type));
        return nullptr;
    }
    button->SetButtonType(type);  // before it is shown, so that no press for its last action counts for this one
    button->Object().SetParent(ContextButtonContainer.Get(), Keep::LOCAL_PLACE);
    return button;
}

void ContextMenuController::ReturnToPool(ContextMenuButton& button) {
    button.SetUpdateStates(nullptr);
    button.EnableBreadcrumb(false);
    const bool isOn = button.Object().IsActive();
    button.Object().SetActive(false);  // hidden before it moves, since its `HitArea` notes where it was visible
    button.Object().SetParent(ContextButtonPool.Get(), Keep::LOCAL_PLACE);
    button.Object().SetActive(isOn);
}

void ContextMenuController::RemoveButton(ContextButton type) {
    if (ContextMenuButton* button = Find(type)) ReturnToPool(*button);
}

// The reason why the button can't be pressed, if its action gives one. Otherwise empty.
std::string ContextMenuController::WhyNot(ContextButton type) const {
    if (const Ref<ObjectController> target = mCurrentSelectedController.Hold())
        return MenuActionList::WhyNot(*target, type);
    const PlaceAction* action = PlaceActions::Find(type);
    return action && action->WhyNot ? action->WhyNot(mTriggerLocation) : "";
}

std::string ContextMenuController::Reasons() const {
    std::string all;
    for (const ContextMenuButton* button : ShownButtons()) all += WhyNot(button->ButtonType()) + "\n";
    return all;
}

// Applies the rules that a button has in all menus. Conditions are tested on the building or, if the target is none, on
// the selected fleet.
void ContextMenuController::ApplyFleetModifier(ContextMenuButton& button) {
    if (!button.Object().IsActive()) return;  // hidden by its own conditions, so no reason is needed
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    const std::string reason = WhyNot(button.ButtonType());
    if (!reason.empty()) {
        button.EnableButton(false);
        return AddLabelText(reason, true, target ? target->Path() : "", true);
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
    AddLabelText(*condition, true, subject->Path(), true);
}

std::string ContextMenuController::Advice() const {
    const Context* target = TargetNode();
    return target ? AdviceFor(*target) : "";
}

static bool ComesLast(ContextButton type) {
    return type == ContextButton::Add_Bookmark || type == ContextButton::Dispose_Bookmark
        || type == ContextButton::Leave_Planet;
}

static bool IsHarm(ContextButton type, const ObjectController* target) {
    const auto* seen = dynamic_cast<const MetaObjectController*>(target);
    const Stance stance = seen ? StanceOf(*seen) : Stance::NONE;
    return type == ContextButton::Dispose
        || (type == ContextButton::Attack && (stance == Stance::ALLIED || stance == Stance::FRIENDLY));
}

// Chooses the main button. This is the action that the mission or the target's marker advises. If there is none, it is
// the one that finishes work at once, and otherwise the first one that doesn't harm the player's own objects or
// friends. Setting a bookmark or leaving a planet is the main action only if nothing else can be done, as fleets
// usually return to their base instead of leaving.
ContextMenuButton* ContextMenuController::MainOf(const Slots& buttons) const {
    const std::string advice = Advice();
    for (ContextMenuButton* button : std::views::reverse(buttons))
        if (button && FollowsAdvice(button->ButtonType(), advice)) return button;
    ContextMenuButton* instant = Find(ContextButton::Instant);
    if (instant && instant->Object().IsActive()) return instant;
    ContextMenuButton* repair = Find(ContextButton::Repair);  // a badly damaged fleet has to be repaired first
    if (repair && repair->Object().IsActive() && !buttons[2]) return repair;
    ContextMenuButton* last = nullptr;
    for (const size_t slot : {2, 1, 3, 0}) {
        if (!buttons[slot] || IsHarm(buttons[slot]->ButtonType(), CurrentContextTarget())) continue;
        const ContextButton type = buttons[slot]->ButtonType();
        if (!ComesLast(type) && !(last && type == ContextButton::Info)) return buttons[slot];
        if (!last) last = buttons[slot];
    }
    return last;
}

// If two buttons want the same slot, the second takes the next free one.
size_t ContextMenuController::SlotFor(ContextButton type, const Slots& taken) const {
    const auto wanted = static_cast<size_t>(LookOf(type)->Order);
    for (size_t i = 0; i < SLOTS; ++i)
        if (const size_t slot = (wanted + i) % SLOTS; !taken[slot]) return slot;
    return wanted;
}

// Places the main button in the middle, slot 0 to its left, and the others to its right without gaps. They are so far
// apart that their labels don't touch.
void ContextMenuController::ArrangeButtons() {
    constexpr float BESIDE_MAIN = 102, BESIDE = 94, BETWEEN_WORDS = 16;
    Slots bySlot{};
    for (ContextMenuButton* button : ShownButtons()) {
        const size_t slot = SlotFor(button->ButtonType(), bySlot);
        if (button->Object().IsActive() && slot < SLOTS) bySlot[slot] = button;
    }
    const ContextMenuButton* main = MainOf(bySlot);
    const bool isUnwise = Context::Root().GetValueOrElse("meta.contextMenu.isUnwise", 0) != 0;
    float right = 0, lastWord = 0;  // the place of the last button on the right, and the width of its label
    Vector2 reach(BESIDE_MAIN / 2);
    for (const size_t slot : {0, 2, 1, 3}) {
        ContextMenuButton* button = bySlot[slot];
        if (!button) continue;
        const bool isMain = button == main;
        using enum ContextMenuButton::Rank;
        const auto rank = button->ButtonType() == ContextButton::Attack && isUnwise ? UNWISE : MAIN;
        button->SetLook(*LookOf(button->ButtonType()), isMain ? rank : USUAL);
        float x = 0;
        if (!isMain && slot == 0) x = -BESIDE_MAIN;
        if (!isMain && slot != 0) {
            const float word = button->LabelWidth();
            right += right == 0 ? BESIDE_MAIN : std::max(BESIDE, (lastWord + word) / 2 + BETWEEN_WORDS);
            lastWord = word;
            x = right;
        }
        button->Object().SetLocalPosition({x, 0, 0});
        reach = max(reach, Vector2(-x, x) + std::max(BESIDE_MAIN, button->LabelWidth()) / 2);
    }
    mPlace.SetButtonsReach(reach.x, reach.y);
}

ContextMenuController::Slots ContextMenuController::GetCurrentButtonsInSlotOrder() const {
    std::vector<ContextMenuButton*> seen;
    for (ContextMenuButton* button : ShownButtons())
        if (button->Object().IsActiveInHierarchy()) seen.push_back(button);
    std::ranges::sort(seen, {}, [](const ContextMenuButton* button) { return button->Object().LocalPosition().x; });
    Slots buttons{};
    for (size_t i = 0; i < std::min(seen.size(), SLOTS); ++i)
        if (seen[i]->IsEnabled()) buttons[i] = seen[i];
    return buttons;
}

void ContextMenuController::MarkAdvised() const {
    const Ref<ObjectController> target = mCurrentSelectedController.Hold();
    const std::string advice = Advice();
    const Ref<ScriptTriggerController> triggers = ScriptTriggerController::Current();
    const auto leadsToLesson = [&](ContextButton type) {
        if (!triggers) return false;
        const std::string code = triggers->GetContextMenuBreadcrumbScriptCode(target.Get(), EnumName(type));
        return !code.empty() && triggers->HasCompletedTechDepends(code) && triggers->HasCompletedVisualDepends(code);
    };
    for (ContextMenuButton* button : ShownButtons())
        button->EnableBreadcrumb(FollowsAdvice(button->ButtonType(), advice) || leadsToLesson(button->ButtonType()));
}

}  // namespace qd
