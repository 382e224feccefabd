/*
 * Gives scripts the commands that steer a lesson's battle: they set what the player may order,
 * select ships, rename participants, and wait for orders or events. The battle is reached through
 * `View` or `Battle`, which return null if no battle is shown. Limits are kept in the `Rules` of
 * the view's `BattleOrders`, which can also hold a check that accepts or refuses an order. A
 * function that waits makes a `ScriptWait`, connects it to such a check or to an event, and then
 * gives it to `Instance().WaitFor`. `ScriptOverrides` resets the rules when no script runs any
 * more.
 */
#include "Game/Script/CombatCommands.h"
#include "Game/Comms/Combat/IBattleComms.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Script/ScriptOverrides.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include <numbers>

namespace qd {

// Functions that can make the script wait are listed with `Answered`, the others with `Of`. For
// rules, the argument follows the command's name: `preventShipDeselect` with true clears
// `CanDeselect`, while `enableAIToggle` with true sets `CanToggleAI`.
ScriptCommands CombatCommands::GetCommands() const {
    using C = CombatCommands;
    using R = TutorialBattleRestrictions;
    // Static, so that the table still exists when the caller uses the result.
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Of<&C::ResumeCombat>("resumeCombat"),
        ScriptCommand::Of<&C::SetParticipantNames>("setParticipantNames"),
        ScriptCommand::Of<&C::SetParticipantLevels>("setParticipantLevels"),
        ScriptCommand::Of<&C::SelectAllShips>("selectAllShips"),
        ScriptCommand::Of<&C::DeselectAllShips>("deselectAllShips"),
        ScriptCommand::Of<&C::SelectShipEntity>("selectShipEntity"),
        ScriptCommand::Answered<&C::WaitForShipSelect>("waitForShipSelect"),
        ScriptCommand::Of<&C::LimitSelectionToShip>("limitSelectionToShip"),
        ScriptCommand::Of<&C::ClearShipSelectionLimiter>("clearShipSelectionLimiter"),
        ScriptCommand::Of<&C::SetRuleOff<&R::CanDeselect>>("preventShipDeselect"),
        ScriptCommand::Of<&C::SetRuleOff<&R::CanMove>>("setMovementDisabled"),
        ScriptCommand::Of<&C::SetRuleOff<&R::CanSelectAll>>("setSelectAllDisabled"),
        ScriptCommand::Of<&C::SetRuleOff<&R::CanRotate>>("setRotationDisabled"),
        ScriptCommand::Of<&C::SetRuleOff<&R::CanSelectGroups>>("setGroupSelectionDisabled"),
        ScriptCommand::Of<&C::SetRuleOff<&R::CanDragSelect>>("setDragSelectDisabled"),
        ScriptCommand::Answered<&C::WaitForEntityEnterGridSquare>("waitForEntityEnterGridSquare"),
        ScriptCommand::Answered<&C::WaitForMoveCommandInGridSquare>("waitForMoveCommandInGridSquare"),
        ScriptCommand::Answered<&C::WaitForShipToRotate>("waitForShipToRotate"),
        ScriptCommand::Answered<&C::WaitForShipToRotateAllowInvalid>("waitForShipToRotateAllowInvalid"),
        ScriptCommand::Answered<&C::PlayTouchRotateSequence>("playTouchRotateSequence"),
        ScriptCommand::Answered<&C::WaitForShipToRotateAnyDir>("waitForShipToRotateAnyDir"),
        ScriptCommand::Answered<&C::WaitForAttack>("waitForAttack"),
        ScriptCommand::Answered<&C::WaitForEntityDeath>("waitForEntityDeath"),
        ScriptCommand::Of<&C::SetRuleOff<&R::ShowsArcs>>("hideShipArcs"),
        ScriptCommand::Of<&C::SetRuleOff<&R::ShowsSelection>>("hideShipSelectionUI"),
        ScriptCommand::Of<&C::SetRuleOn<&R::CanToggleAI>>("enableAIToggle"),
        ScriptCommand::Of<&C::SetRuleOff<&R::TakesEmptySpace>>("disableEmptySpaceAction"),
        ScriptCommand::Of<&C::ForceAIUIState>("forceAIUIState"),
        ScriptCommand::Of<&C::SetPrimarySelectedShip>("setPrimarySelectedShip"),
        ScriptCommand::Of<&C::ResumeCombatId>("resumeCombatId"),
        ScriptCommand::Of<&C::SetRuleOff<&R::CanDragShips>>("setCombatActionNodeDisabled"),
        ScriptCommand::Of<&C::SetRuleOn<&R::ShowsButtonsForAll>>("enablePlayerControlButtons"),
        ScriptCommand::Of<&C::SetRuleOff<&R::CanClearTarget>>("setClearPrimaryTagetDisabled"),
        ScriptCommand::Of<&C::SetCombatEndExpected>("setCombatEndExpected"),
    };
    return COMMANDS;
}

// ---- Finding the battle, its ships and its buildings ----

CombatView* CombatCommands::View() const { return GetView<CombatView>(IfOtherView::LOGGED); }

// Stays silent without a battle, so callers that need a message in the log must write it
// themselves.
CombatController* CombatCommands::Battle() const {
    const auto* view = GetView<CombatView>(IfOtherView::SILENT);
    return view ? &view->BattleController() : nullptr;
}

// Ships are searched before buildings, so a ship wins if both have the same tag. An empty tag
// finds nothing; otherwise it would match the first object whose own tag is empty.
CombatObjectController* CombatCommands::Find(Text tag) const {
    const CombatController* battle = tag.empty() ? nullptr : Battle();
    if (!battle) return nullptr;
    for (const Ref<CombatShipController>& ship : battle->Ships())
        if (EqualIgnoringCase(ship->TutorialTag(), tag)) return ship.Get();
    for (const Ref<CombatModuleController>& module : battle->Modules())
        if (EqualIgnoringCase(module->TutorialTag(), tag)) return module.Get();
    return nullptr;
}

Entity* CombatCommands::GetEntity(Text tag) {
    const CombatObjectController* object = Find(tag);
    // The view needs no test for null here: `Find` gets its objects through the same view, so an
    // object is found only if the view exists.
    return object ? GetView<CombatView>(IfOtherView::SILENT)->GetEntityFromController(*object) : nullptr;
}

// The tag of a building also gives null and an error, because the cast accepts only a `Ship`.
Ship* CombatCommands::FindShip(Text tag) const {
    const CombatObjectController* object = Find(tag);
    auto* ship = object
        ? dynamic_cast<Ship*>(GetView<CombatView>(IfOtherView::SILENT)->GetEntityFromController(*object))
        : nullptr;
    if (!ship) log.Error(this, "Unable to find ship: ", tag);
    return ship;
}

// ---- The battle ----

void CombatCommands::ResumeCombat() {
    if (CombatController* battle = Battle(); battle && battle->Comms()) battle->Comms()->SendNextTutorialStep();
}

void CombatCommands::ResumeCombatId(int id) {
    if (CombatController* battle = Battle(); battle && battle->Comms()) battle->Comms()->SendNextTutorialStepID(id);
}

void CombatCommands::SetCombatEndExpected() {
    if (CombatController* battle = Battle(); battle && battle->Comms()) battle->Comms()->DisconnectExpected();
}

// Calls `set` for each occupied slot and tells it whether the slot belongs to the local player,
// whose id is in the configuration. Empty slots are skipped, and the loop condition also covers a
// missing battle.
static void ForParticipants(CombatController* battle, const auto& set) {
    for (int slot = 0; battle && slot < BattleParticipants::LIMIT; ++slot)
        if (CombatBattleParticipantInfo* one = battle->Participants().At(slot))
            set(*one, ToText(one->UserId()) == Config::Inst().USER_ID);
}

// Everyone except the local player gets the name `enemy`, so several opponents would all have the
// same name.
void CombatCommands::SetParticipantNames(Text enemy, Text player) {
    ForParticipants(
        Battle(), [&](CombatBattleParticipantInfo& one, bool isPlayer) { one.SetName(isPlayer ? player : enemy); });
}

void CombatCommands::SetParticipantLevels(int enemy, int player) {
    ForParticipants(
        Battle(), [&](CombatBattleParticipantInfo& one, bool isPlayer) { one.SetLevel(isPlayer ? player : enemy); });
}

// ---- What the player may do. Limits end with the view or the script ----

// When no script runs any more, `ScriptOverrides` calls this function with `isOn` = true. Then all orders are allowed
// again.
static void SwitchAllOrders(std::string_view, bool isOn) {
    // Nothing happens for `isOn` = false, because the caller then changes its own rule. The reset
    // replaces the whole set of rules, including the limit to one ship and the checks that waits
    // have installed.
    if (CombatView* view = isOn ? CombatView::Current() : nullptr) view->Orders().Rules = {};
}

// `RULE` is a pointer to a member, so one template serves all the switches. Only turning a rule
// off registers the later reset. Turning it on again leaves that registration alone, since other
// rules may still be off.
template <auto RULE> void CombatCommands::SetRuleOff(bool isOff) {
    CombatView* view = View();
    if (!view) return;
    if (isOff) ScriptOverrides::Switch(&SwitchAllOrders, false);
    view->Orders().Rules.*RULE = !isOff;
}

void CombatCommands::LimitSelectionToShip(Text tag) {
    // An empty tag lifts the limit. Without a battle there is no limit to lift, so that case is
    // not logged as an error.
    auto* view = GetView<CombatView>(tag.empty() ? IfOtherView::SILENT : IfOtherView::LOGGED);
    if (!view) return;
    if (!tag.empty()) ScriptOverrides::Switch(&SwitchAllOrders, false);
    view->Orders().Rules.LimitedShipSelectionTag = tag;
}

// Asks for the current view again, because this runs after the lesson, when the battle may already
// be closed.
static void ShowAIMode() {
    if (const CombatView* view = CombatView::Current()) view->Orders().ShowAIMode();
}

// Changes only what the AI's button shows. After the lesson, the button shows the real state again.
void CombatCommands::ForceAIUIState(bool isOn) {
    if (!View()) return;
    Context::Root().SetItem("dialog.combathud.aimode", isOn ? 1 : 0);
    ScriptOverrides::RestoreLater("ai mode", &ShowAIMode);
}

void CombatCommands::SelectAllShips() {
    CombatView* view = View();
    // The list holds weak references, so each ship is tested before use. Without a view, the loop
    // runs over an empty list.
    for (const WeakRef<Ship>& ship : view ? view->AllShips() : std::vector<WeakRef<Ship>>())
        if (ship) view->Orders().SelectShip(*ship, true, BattleOrders::Voice::SILENT, BattleOrders::By::SCRIPT);
}

void CombatCommands::DeselectAllShips() {
    CombatView* view = View();
    // Walks over a copy, because deselecting a ship changes the list of selected ships during the
    // loop.
    for (const WeakRef<Ship>& ship : view ? std::vector(view->Orders().SelectedShips()) : std::vector<WeakRef<Ship>>())
        if (ship) view->Orders().SelectShip(*ship, false, BattleOrders::Voice::SILENT, BattleOrders::By::SCRIPT);
}

void CombatCommands::SelectShipEntity(Text tag) {
    CombatView* view = View();
    // Without a view, `FindShip` is not called, so the log gets one error and not two.
    Ship* ship = view ? FindShip(tag) : nullptr;
    if (ship) view->Orders().SelectShip(*ship, true, BattleOrders::Voice::SILENT, BattleOrders::By::SCRIPT);
}

// ---- Waits for the player's orders ----

static std::string TagOf(const ControlledEntity& entity) {
    // A controller that is neither a ship's nor a building's gives an empty tag.
    if (const auto* ship = dynamic_cast<const CombatShipController*>(entity.Controller())) return ship->TutorialTag();
    const auto* module = dynamic_cast<const CombatModuleController*>(entity.Controller());
    return module ? module->TutorialTag() : "";
}

// Ends when the ship or target with the given tag is reported. It serves two commands, each of
// which connects just one of the handlers. It only listens: other ships can still be selected or
// attacked, and the wait goes on.
class SelectOrAttackWait : public ScriptWait {
public:
    explicit SelectOrAttackWait(std::string_view tag) : mTag(tag) {}

    void OnShip(Ship& ship, bool) {
        if (TagOf(ship) == mTag) Finish();
    }

    void OnTarget(const ControlledEntity& target) {
        if (TagOf(target) == mTag) Finish();
    }
private:
    const std::string mTag;
};

void CombatCommands::WaitForShipSelect(Text tag) {
    CombatView* view = View();
    // Without a battle no wait is started, so the script is not held up by an event that cannot
    // come.
    if (!view) return;
    const auto wait = New<SelectOrAttackWait>(tag);
    view->Orders().OnShipSelected.Add<&SelectOrAttackWait::OnShip>(wait.Get());
    Instance().WaitFor(wait);
}

// The tag is not looked up in advance, so the target may also join the battle later.
void CombatCommands::WaitForAttack(Text tag) {
    CombatView* view = View();
    if (!view) return;
    const auto wait = New<SelectOrAttackWait>(tag);
    view->Orders().OnAttackOrdered.Add<&SelectOrAttackWait::OnTarget>(wait.Get());
    Instance().WaitFor(wait);
}

// Refuses all movements except the one for which the script waits.
class MoveOrderWait : public ScriptWait {
    using MovementType = TutorialBattleRestrictions::MovementType;
public:
    MoveOrderWait(const CombatView& view, MovementType type, const Vector2& cell)
        : mView(&view), mType(type), mCell(cell) {}

    // Returns whether the movement is allowed. A refusal leaves the wait open, so the player can
    // try again.
    bool Check(MovementType type, const Vector2& place) {
        using enum MovementType;
        // A finished wait must allow everything, because it can still be installed in the rules.
        // `RotateStart` is let through without ending the wait if `Rotate` is expected; it would
        // otherwise be refused below as a different type.
        if (IsFinished() || !mView || (mType == Rotate && type == RotateStart)) return true;
        // `None` and `Any` both accept every type of movement, so that only the cell counts.
        if (mType != None && mType != Any && mType != type) return false;
        // Dropping the fractions turns a place into its cell: grid coordinates 3.7 and 5.2 belong
        // to cell 3, 5.
        if (trunc(mView->Iso().getCartesianGridCoordinatesAt(place)) != mCell) return false;
        Finish();
        return true;
    }
private:
    WeakRef<const CombatView> mView;
    const MovementType mType;
    const Vector2 mCell;
};

void CombatCommands::WaitForMoveCommandInGridSquare(MovementType type, int x, int y) {
    CombatView* view = View();
    if (!view) return;
    const auto wait = New<MoveOrderWait>(*view, type, Vector2(x, y));
    view->Orders().Rules.CheckCanMoveShip.Set<&MoveOrderWait::Check>(wait.Get());
    Instance().WaitFor(wait);
}

// Waits until the direction of the ship is between two angles, in degrees. The range from 170 to -170 goes through 180.
class RotationOrderWait : public ScriptWait {
public:
    // The order of the angles matters only if `from` is not negative and `to` is not positive. 90
    // and -90 then mean the half circle through 180, while -90 and 90 mean the half through 0. In
    // other cases the angles are sorted, so 90 and 30 become 30 to 90.
    RotationOrderWait(float from, float to, bool refusesOthers)
        : mIsAcross(to <= 0 && from >= 0), mFrom(mIsAcross ? from : std::min(from, to)),
          mTo(mIsAcross ? to : std::max(from, to)), mRefusesOthers(refusesOthers) {}

    // Gets the direction in radians and returns whether the ship may turn there. A direction
    // outside the range never ends the wait; `mRefusesOthers` decides only whether the ship may
    // take it.
    bool Check(float radians) {
        const float angle = radians * 180 / std::numbers::pi_v<float>;
        if (IsFinished()) return true;
        const bool isMeant = Contains(angle);
        if (isMeant) Finish();
        return isMeant || !mRefusesOthers;
    }
private:
    // For the range from 170 to -170, 175 passes the test for positive angles and -175 the one for
    // negative angles, while 100 and -100 fail.
    bool Contains(float angle) const {
        if (!mIsAcross) return angle >= mFrom && angle <= mTo;
        // Zero has no sign, so it would fall into the negative branch. It belongs to the range
        // only if one of the limits is 0.
        if (angle == 0) return mFrom == 0 || mTo == 0;
        return angle > 0 ? angle >= mFrom : angle <= mTo;
    }
    // Must stay declared before `mFrom` and `mTo`: members are initialized in the order of
    // declaration, and both read this one.
    const bool mIsAcross;
    const float mFrom, mTo;
    const bool mRefusesOthers;
};

void CombatCommands::WaitForRotation(float minAngle, float maxAngle, bool refusesOthers) {
    CombatView* view = View();
    if (!view) return;
    // Angles out of range are logged, but the wait still starts with the nearest limit: 200
    // becomes 180.
    const float from = std::clamp(minAngle, -180.f, 180.f), to = std::clamp(maxAngle, -180.f, 180.f);
    if (from != minAngle || to != maxAngle)
        log.Error(this, "Angles must be between 180 and -180! Received Min: ", minAngle, ", Max: ", maxAngle);
    const auto wait = New<RotationOrderWait>(from, to, refusesOthers);
    view->Orders().Rules.CheckCanRotateShip.Set<&RotationOrderWait::Check>(wait.Get());
    Instance().WaitFor(wait);
}

// Waits until the player has turned the ship. The texts of the lesson depend on whether the player holds the ship.
class TouchRotateWait : public ScriptWait {
public:
    TouchRotateWait(const Ship& ship, std::string_view whileHeld, std::string_view whileNot)
        : mShip(&ship), mWhileHeld(whileHeld), mWhileNot(whileNot) {
        // The lesson starts with the texts for a ship that is not held, so making this object
        // already changes the data tree.
        Write(mWhileNot);
    }

    void OnShipHeld(Ship& ship, bool isHeld) {
        // If the ship is gone, the weak reference is null and no longer equals any ship, so the
        // texts stay as they are.
        if (&ship == mShip.Get()) Write(isHeld ? mWhileHeld : mWhileNot);
    }

    // Any direction is accepted: the first rotation ends the wait and is carried out.
    bool Check(float) { return Finish(), true; }
private:
    static void Write(std::string_view changes) {  // `changes` lists values for the data tree: "path:value,path:value"
        for (const std::string_view change : Split(changes, ',')) {
            std::string_view parts[2];
            // "a:1,b:2" sets `a` to "1" and `b` to "2". An incomplete entry is reported and
            // skipped, and the entries after it are still written.
            const bool isComplete = Split(change, ':', parts) == 2 && !parts[0].empty();
            DebugUtils::Assert(isComplete, "Expected path:value, received: ", change);
            if (isComplete) Context::Root().SetItem(parts[0], parts[1]);
        }
    }

    WeakRef<const Ship> mShip;
    const std::string mWhileHeld, mWhileNot;
};

// Two connections work together: `OnShipHeld` only exchanges the texts, and the rotation check
// ends the wait.
void CombatCommands::PlayTouchRotateSequence(Text ship, Text whileHeld, Text whileNot) {
    CombatView* view = View();
    const Ship* found = view ? FindShip(ship) : nullptr;
    if (!found) return;
    const auto wait = New<TouchRotateWait>(*found, whileHeld, whileNot);
    view->Orders().OnShipHeld.Add<&TouchRotateWait::OnShipHeld>(wait.Get());
    view->Orders().Rules.CheckCanRotateShip.Set<&TouchRotateWait::Check>(wait.Get());
    Instance().WaitFor(wait);
}

// ---- Waits for events of the battle ----

// Waits until an entity is in a cell of the grid, or very close to it. The entity may also appear later.
void CombatCommands::WaitForEntityEnterGridSquare(Text tag, int x, int y) {
    if (!Find(tag)) log.Error(this, "[WaitingForEntityGridPos] Unable to find entity: ", tag);
    // The condition is tested long after this call, so it owns a copy of the tag and holds the
    // library weakly. While the view or the entity is missing, it is false and the wait goes on.
    Instance().WaitFor(New<ScriptWaitUntil>([self = WeakRef(this), tag = std::string(tag), cell = Vector2(x, y)] {
        constexpr float MARGIN = 0.09f;
        const auto* view = self ? self->GetView<GameView>(IfOtherView::SILENT) : nullptr;
        const Entity* entity = view ? self->GetEntity(tag) : nullptr;
        if (!entity) return false;
        // Gives the entity's middle relative to the cell's corner, in cells, so inside the cell
        // both values lie between 0 and 1. For cell 4, 7, a middle at 3.95, 7.5 gives -0.05, 0.5
        // and passes thanks to the margin; 3.9 gives -0.1 and fails.
        const Vector2 place = view->Iso().isoToCart(entity->AbsArea().Center()) / view->Iso().TileSize() - cell;
        return place.x > -MARGIN && place.y > -MARGIN && place.x < 1 + MARGIN && place.y < 1 + MARGIN;
    }));
}

// Here the entity must already exist, because the wait is connected to the object's own event.
void CombatCommands::WaitForEntityDeath(Text tag) {
    CombatObjectController* object = Find(tag);
    if (!object) return log.Error(this, "Unable to find entity: ", tag);
    const auto wait = New<ScriptWait>();
    if (auto* ship = dynamic_cast<CombatShipController*>(object)) {
        ship->Vitals.OnShipDeath.Add<&ScriptWait::Finish>(wait.Get());
        // An earlier death sends no further event, so the state is also checked after connecting.
        // The wait is then already finished when the script receives it.
        if (ship->Vitals.IsDead()) wait->Finish();
    } else if (auto* module = dynamic_cast<CombatModuleController*>(object)) {
        module->Vitals.OnDeath.Add<&ScriptWait::Finish>(wait.Get());
        if (module->Vitals.IsDead()) wait->Finish();
    }
    Instance().WaitFor(wait);
}

}  // namespace qd
