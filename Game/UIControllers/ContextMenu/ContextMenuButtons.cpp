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

// Decides which buttons the context menu has, which of them are enabled, and where they are.
namespace qd {

// Whether this action has a special button with its own template. All other actions can share the same buttons.
static bool HasOwnButtonTemplate(ContextButton type) {
    return type == ContextButton::Instant || type == ContextButton::Alliance_Help || type == ContextButton::Alliance
        || type == ContextButton::Recall_Wait_Repair;
}

static bool CanReuseButton(ContextButton idle, ContextButton type) {
    return HasOwnButtonTemplate(type) ? idle == type : !HasOwnButtonTemplate(idle);
}

// Whether the player's ships take part in the target's battle. The target may be their fleet, or the player's base.
static bool IsPlayerCombat(const ObjectController* target) {
    if (const auto* fleet = dynamic_cast<const ProxyFleet*>(target))
        return fleet->FleetInCombat() || (fleet->BaseFleet() && fleet->BaseFleet()->IsInCustomCombat());
    const auto* object = dynamic_cast<const MetaObjectController*>(target);
    if (dynamic_cast<const PlanetBaseController*>(target) && object->IsOwnedByLocalPlayer())
        return doors::RootView::BaseInCombat();
    return object && object->IsInBattle() && object->Controller()->Battles().GetFirstPlayerBattleObject(object);
}

static bool IsBookmarked(const ObjectController* target) {
    if (const auto* fleet = dynamic_cast<const MetaFleetController*>(target)) {
        const Ref<BookmarkTagController> tag = BookmarkTagController::Target();
        return tag && tag->Type() == fleet->FleetTemplate();
    }
    const auto* object = dynamic_cast<const MetaObjectController*>(target);
    return object && MapBookmarks::BookmarkOf(*object);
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

// Whether there is code for the button's action. For objects on maps, `MenuActionList` has this code.
bool ContextMenuController::HasHandler(ContextButton type) const {
    const Ref<ObjectController> target = CurrentContextTarget();
    if (!target) return EmptySpaceActions::Find(type);
    return type == ContextButton::Info || !dynamic_cast<const MetaObjectController*>(target.Get())
        || MenuActionList::Knows(*target, type);
}

static bool HasAlliance(const Context* who) { return who && who->GetValueOrElse("allianceId", "0") != "0"; }

static bool AreAlliancesOpen() { return doors::RootView::FeatureState(GameFeatureController::FLAG_ALLIANCES) != 0; }

// Whether the menu has a button for alliances. The button shows the alliance of the target's owner. If the
// owner has none, the button invites them to the player's alliance.
static bool HasAllianceButton(const Context* target) {
    constexpr int FIRST_PLAYER = 1000;  // smaller ids don't belong to players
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

// Whether a button makes sense for the target's location. "View" is for fleets that aren't on the screen, "Escort" for
// fleets that are, and "Recall" for a selected fleet that isn't in its base.
static bool MakesSenseForTarget(ContextButton type, const ObjectController* target) {
    const auto* seen = dynamic_cast<const MetaFleetController*>(target);
    if (seen && type == ContextButton::View) return seen->IsInBattle();
    const bool isFriends = seen && IsFriendsFlagship(*seen);
    // an ally's alliance is the player's own, so there is no button for it
    if (isFriends && type == ContextButton::Alliance) return false;
    if (seen && type == ContextButton::Escort && !seen->IsOwnedByLocalPlayer()) return isFriends;
    const auto* fleet = dynamic_cast<const ProxyFleet*>(target);
    if (fleet && !fleet->FleetInCombat() && type == ContextButton::View) return !IsInSight(*fleet);
    if (fleet && type == ContextButton::Escort) return IsInSight(*fleet);
    const auto* market = dynamic_cast<const MetaMarketController*>(target);
    if (market && type == ContextButton::Dock) return !FleetDockedAt(*market);
    if (market && type == ContextButton::Undock) return FleetDockedAt(*market);
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    // While the player chooses a fleet to escort, other buttons are hidden, since that fleet may be behind them.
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
        if ((type == ContextButton::Add_Bookmark || type == ContextButton::Tag) && IsBookmarked(CurrentContextTarget()))
            type = ContextButton::Dispose_Bookmark;
        if (!HasHandler(type) || !MakesSenseForTarget(type, CurrentContextTarget())) continue;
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

// The label of a button. For some targets there is a more exact label, or the button does the opposite, such as
// "remove" instead of "add".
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

// Adds a button for each kind, in this order. Existing buttons are kept, since the player may be pressing one.
void ContextMenuController::AddButtons(const State* state, const std::vector<ContextButton>& kinds) {
    std::string binds;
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
        // This button is for an upgrade, a repair or the like that is under way. The information panel describes this
        // work, so the panel opens.
        if (HasOwnButtonTemplate(type) && type != ContextButton::Alliance) mForceOpen = true;
        if (const auto common = mButtonUpdateStates.find(type); common != mButtonUpdateStates.end())
            DisabledReasons::AddBinds(binds, common->second.Binds());
    }
    const auto isNoDeed = [](ContextButton type) {
        return type == ContextButton::Info || type == ContextButton::Dispose;
    };
    // If no action is possible, the information panel opens by itself and says why.
    if (!kinds.empty() && std::ranges::all_of(kinds, isNoDeed)) mForceOpen = true;
    BindDispatchComponent->SetBindString(binds);
}

ContextMenuButton* ContextMenuController::AddButton(ContextButton type) {
    ContextMenuButton* button = nullptr;
    for (const Ref<SceneObject>& object : ContextButtonPool->Children()) {
        auto* idle = object->Get<ContextMenuButton>();
        if (!idle || !CanReuseButton(idle->ButtonType(), type)) continue;
        button = idle;
        break;
    }
    if (!button) {
        log.Error("No context button is left for ", EnumName(type));
        return nullptr;
    }
    // The button may have had another action before. It gets the new action before it is shown, so that a press that
    // was meant for the old action doesn't start the new one.
    button->SetButtonType(type);
    button->Object().SetParent(ContextButtonContainer.Get(), Keep::LOCAL_PLACE);
    return button;
}

void ContextMenuController::ReturnToPool(ContextMenuButton& button) {
    button.SetUpdateStates(nullptr);
    button.EnableBreadcrumb(false);
    const bool isOn = button.Object().IsActive();
    // The button is hidden before it is moved. When a button is hidden, its `HitArea` remembers where the player has
    // last seen it.
    button.Object().SetActive(false);
    button.Object().SetParent(ContextButtonPool.Get(), Keep::LOCAL_PLACE);
    button.Object().SetActive(isOn);
}

void ContextMenuController::RemoveButton(ContextButton type) {
    if (ContextMenuButton* button = Find(type)) ReturnToPool(*button);
}

// The reason why the button is disabled. Empty if it is enabled, or if its action gives no reason.
std::string ContextMenuController::WhyNot(ContextButton type) const {
    if (const Ref<ObjectController> target = mCurrentSelectedController.Hold())
        return MenuActionList::WhyNot(*target, type);
    const EmptySpaceAction* action = EmptySpaceActions::Find(type);
    return action && action->WhyNot ? action->WhyNot(mTriggerLocation) : "";
}

std::string ContextMenuController::Reasons() const {
    std::string all;
    for (const ContextMenuButton* button : ShownButtons()) all += WhyNot(button->ButtonType()) + "\n";
    return all;
}

// Applies the conditions that a button has in all menus. They are tested on the target if it is a building, and
// otherwise on the selected fleet.
void ContextMenuController::ApplyFleetModifier(ContextMenuButton& button) {
    if (!button.Object().IsActive()) return;  // its own conditions have hidden the button, so no reason is shown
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

static bool IsFallbackButton(ContextButton type) {
    return type == ContextButton::Add_Bookmark || type == ContextButton::Dispose_Bookmark
        || type == ContextButton::Leave_Planet;
}

static bool HarmsOwnSide(ContextButton type, const ObjectController* target) {
    const auto* seen = dynamic_cast<const MetaObjectController*>(target);
    const Stance stance = seen ? StanceOf(*seen) : Stance::NONE;
    return type == ContextButton::Dispose
        || (type == ContextButton::Attack && (stance == Stance::ALLIED || stance == Stance::FRIENDLY));
}

// Chooses the main button. It is the first of these that the menu has:
// - the action that the player's mission needs, or that is recommended for the target
// - the button that finishes work at once
// - a button that does no harm to the player's own objects or friends
// Buttons for bookmarks and for leaving a planet are only chosen if there is no other.
ContextMenuButton* ContextMenuController::MainButtonOf(const Slots& buttons) const {
    const std::string advice = Advice();
    for (ContextMenuButton* button : std::views::reverse(buttons))
        if (button && FollowsAdvice(button->ButtonType(), advice)) return button;
    ContextMenuButton* instant = Find(ContextButton::Instant);
    if (instant && instant->Object().IsActive()) return instant;
    // a badly damaged fleet must be repaired before anything else
    ContextMenuButton* repair = Find(ContextButton::Repair);
    if (repair && repair->Object().IsActive() && !buttons[2]) return repair;
    ContextMenuButton* last = nullptr;
    for (const size_t slot : {2, 1, 3, 0}) {
        if (!buttons[slot] || HarmsOwnSide(buttons[slot]->ButtonType(), CurrentContextTarget())) continue;
        const ContextButton type = buttons[slot]->ButtonType();
        if (!IsFallbackButton(type) && !(last && type == ContextButton::Info)) return buttons[slot];
        if (!last) last = buttons[slot];
    }
    return last;
}

// Returns the slot for a button's action. If another button is already there, returns the next free slot.
size_t ContextMenuController::SlotFor(ContextButton type, const Slots& taken) const {
    const auto wanted = static_cast<size_t>(LookOf(type)->Order);
    for (size_t i = 0; i < SLOTS; ++i)
        if (const size_t slot = (wanted + i) % SLOTS; !taken[slot]) return slot;
    return wanted;
}

// Places the main button in the middle, the button for slot 0 to its left, and the others to its right without gaps.
// The distances are large enough for the labels.
void ContextMenuController::ArrangeButtons() {
    constexpr float BESIDE_MAIN = 102, BESIDE = 94, BETWEEN_WORDS = 16;
    Slots bySlot{};
    for (ContextMenuButton* button : ShownButtons()) {
        const size_t slot = SlotFor(button->ButtonType(), bySlot);
        if (button->Object().IsActive() && slot < SLOTS) bySlot[slot] = button;
    }
    const ContextMenuButton* main = MainButtonOf(bySlot);
    const bool isUnwise = Context::Root().GetValueOrElse("meta.contextMenu.isUnwise", 0) != 0;
    float right = 0, lastWord = 0;  // the position of the last button on the right, and the width of its label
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
