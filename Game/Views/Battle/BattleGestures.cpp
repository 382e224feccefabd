#include "Game/Views/Battle/BattleGestures.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Entity/Combat/CombatModule.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Visual/GameFactory.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Input/Input.h"

namespace qd {

static constexpr Color32 MOVES(0xBD, 0xEE, 0xFF), ATTACKS(0xFF, 0x7A, 0x40), TOO_SHORT(0xFF, 0xFF, 0xFF, 0x4C);

// ---- Loops that select ships ----

// Whether two pieces of the loop cross. Parallel pieces never count, since a straight line isn't a closed loop.
static bool Cross(const Vector2& a, const Vector2& b, const Vector2& c, const Vector2& d) {
    const Vector2 first = b - a, second = d - c;
    return first.x * second.y != first.y * second.x && MathUtils::CrossOverCheck(a, b, c, d);
}

bool Lasso::AddPoint(const Vector2& point) {
    if (mLassoClosed || (!mPoints.empty() && distance(mPoints.back(), point) <= MINIMUM_DRAG_DISTANCE)) return false;
    for (size_t i = 1; i + 1 < mPoints.size() && !mLassoClosed; ++i)
        mLassoClosed = Cross(mPoints[i - 1], mPoints[i], mPoints.back(), point);
    if (!mPoints.empty()) {
        mLines.push_back(GameFactory::Inst().CreateShape("linelasso", "ui"));
        mLines.back()->SetLine(mPoints.back(), point);
    }
    mPoints.push_back(point);
    return true;
}

bool Lasso::IsPointInLasso(const Vector2& point) const { return MathUtils::IsPointInPolygon(point, mPoints); }

void Lasso::Dispose() {
    for (const Ref<GfxShape>& line : mLines) line->Dispose();
    mLines.clear();
    Disposable::Dispose();
}

// ---- Taps ----

void BattleGestures::Dispose() {
    End();
    Disposable::Dispose();
}

void BattleGestures::Update(float dt) {
    if (mDrag != Drag::NONE) return Follow(dt);
    // Only a mouse can point at something without touching it.
    const Vector2& mouse = Input::Shared().MousePosition();
    if (mouse == Vector2(0)) return;
    ControlledEntity* enemy = EnemyAt(mView.ScreenToGamePos(mouse, mView.GameCamera()));
    if (auto* ship = dynamic_cast<Ship*>(enemy)) ship->ShowRangeBriefly();
    if (auto* building = dynamic_cast<CombatModule*>(enemy)) building->ShowRangeBriefly();
}

bool BattleGestures::CanOrder() const {
    return !mView.BattleController().IsPlayerSpectator() && !mView.BattleController().IsReplay();
}

// Lets the HUD mark the place that a finger touches, since the finger hides it.
void BattleGestures::ShowTouch() const {
    if (InputManager::Inst().IsTouchInput()) mView.Orders().OnTouched.Raise(PointerWorldPosition());
}

bool BattleGestures::OnShipAction(Ship& ship, ACTION_TYPE action) {
    if (!ship.ShipController() || ship.IsDead() || !CanOrder()) return false;
    if (ship.ShipController()->Owner.IsPlayerOwnShip)
        return mView.Orders().CanOrder(ship) && OnOwnShipAction(ship, action);
    return OnTargetAction(ship, action);
}

bool BattleGestures::OnOwnShipAction(Ship& ship, ACTION_TYPE action) {
    using enum ACTION_TYPE;
    BattleOrders& orders = mView.Orders();
    const bool isTap = !InputManager::Inst().HasBeenDragged();
    if (action == ActivateCombatNode && !isTap) return BeginShipDrag(ship, Drag::MOVE);
    // A finger that has hardly moved may be about to tap or to zoom. So a ship is only turned once the finger has moved
    // farther, or was held for a while.
    const bool isHeld = InputManager::Inst().HasKey(INPUT_TYPE::TouchLongHold);
    if ((action == DragRotateStart || action == DragRotateStartSecondary) && (isHeld || !isTap))
        return BeginShipDrag(ship, Drag::TURN);
    if (!isTap) return false;
    if (action == SelectShipAdd) orders.SelectShip(ship, true);
    else if (action == SelectShipIndividual) orders.SelectOnlyThisShip(ship);
    else if (action == SelectShipToggle) orders.SelectShip(ship, !orders.IsShipSelected(ship));
    else if (action == SelectAllOfType) {
        // Unselects all other ships first. Otherwise nothing would change at the beginning of a battle, when all ships
        // are selected.
        orders.SelectOnlyThisShip(ship);
        orders.SelectAllShipsOfType(ship.Controller()->Node().GetValueOrElse("type.uiCategory", ""));
    } else return false;
    return true;
}

bool BattleGestures::OnTargetAction(const ControlledEntity& target, ACTION_TYPE action) {
    using enum ACTION_TYPE;
    const auto* controller = dynamic_cast<const CombatObjectController*>(target.Controller());
    const auto* building = dynamic_cast<const CombatModuleController*>(controller);
    if (!CanOrder() || !controller || controller->IsFriendlySide() || InputManager::Inst().HasBeenDragged()
        || (building && !building->IsTarget()))  // ships fly over ruins and minefields, and can't attack them
        return false;
    const bool isSwapped = InputManager::Inst().IsTouchInput()
        && ClientSettingsManager::Inst().GetSettingOrElse("interface.swaptargetcontrols", true);
    const bool attacks = action == (isSwapped ? SetPrimaryTarget : SetAttackTarget);
    if (!attacks && action != (isSwapped ? SetAttackTarget : SetPrimaryTarget)) return false;
    // A second tap on a target would clear it again. This is usually a mistake, so it does nothing.
    if (!attacks && isSwapped && mView.Orders().AreAimedAt(target)) return true;
    ShowTouch();
    if (attacks) mView.Orders().SelectedShipsAttackTarget(target);
    else mView.Orders().SelectedShipsSetPrimaryTarget(target);
    return true;
}

bool BattleGestures::OnEmptySpaceAction(ACTION_TYPE action) {
    using enum ACTION_TYPE;
    BattleOrders& orders = mView.Orders();
    if (mDrag != Drag::NONE) {
        if (action == Zoom && YieldToZoom()) return false;
        if (!InputManager::Inst().IsReleaseAction()) return true;
        const bool isTap = IsSecondTap();
        Finish();
        return !isTap;  // the object at this place handles the tap
    }
    // What the player types while a dialog covers the battle isn't an order. Only an ability that is being charged
    // still needs to know that its key was released.
    const bool isKeyUp = action >= SelectContextButton1Up && action <= SelectContextButton6Up;
    if (!isKeyUp && UIManager::Inst().IsFullScreenDialogOpen()) return false;
    const TutorialBattleRestrictions& rules = orders.Rules;
    if (!CanOrder() || !rules.TakesEmptySpace) return false;
    const bool isSelection = action == LassoSelectStart || action == LassoSelectStartSecondary
        || action == DragRectSelectionStart;
    if (isSelection && (!rules.CanDragSelect || InputManager::Inst().IsReleaseAction())) return false;
    if (orders.OnGroupAction(action)) return true;
    if (action == SelectAll) return orders.SelectAllShips(), true;
    if (action == CancelAction && !orders.SelectedShips().empty()) return orders.CancelActionsOnSelectedShips(), true;
    if (action == LassoSelectStart || action == LassoSelectStartSecondary) return Begin(Drag::LASSO), true;
    if (action == DragRectSelectionStart) return Begin(Drag::RECTANGLE), true;
    if (Ship* ship = ShipGoingTo(PressedWorldPosition()); ship && OnGoalAction(*ship, action)) return true;
    if (orders.SelectedShips().empty()) return false;
    if (action == MoveAndSetEndRotation)
        return rules.AllowsMove(TutorialBattleRestrictions::MovementType::RotateStart, PointerWorldPosition())
            && (Begin(Drag::MOVE_AND_TURN), true);
    if (InputManager::Inst().HasBeenDragged()) return false;
    if (action == OpenSpaceMoveSelectedShipsToPosition || action == OpenSpaceSelectedShipsToPosition)
        return ShowTouch(), orders.MoveSelectedShipsToLocation(PointerWorldPosition()), true;
    if (action == OpenSpaceStrafeSelectedShipsToPosition)
        return ShowTouch(), orders.MoveSelectedShipsToLocation(PointerWorldPosition(), true), true;
    return false;
}

// Whether the player has only tapped twice. The second touch begins a loop, but if the finger doesn't move, the touch
// is an ordinary tap.
bool BattleGestures::IsSecondTap() const {
    const InputManager& input = InputManager::Inst();
    return mDrag == Drag::LASSO && !input.HasBeenDragged() && !input.HasKey(INPUT_TYPE::TouchLongPress);
}

// Ends a drag that turns out to be a zoom, since the second finger may touch the screen later than the first.
bool BattleGestures::YieldToZoom() {
    InputManager& input = InputManager::Inst();
    if (input.NumberOfFingersDown() < 2 || input.IsValidDragDistance()) return false;
    mLock = nullptr;
    End();
    return input.SetLocked(nullptr);
}

// ---- The goals of ships ----

Ship* BattleGestures::ShipGoingTo(const Vector2& place) const {
    constexpr float FINGER = 26;  // units of the interface
    const float reach = FINGER * UIEffectsPass::InterfaceUnit(mView.GameCamera());
    for (const WeakRef<Ship>& ship : mView.Orders().SelectedShips())
        if (ship && ship->OrderLine().Goal() && distance(*ship->OrderLine().Goal(), place) < reach) return ship.Get();
    return nullptr;
}

// Handles touches of the ring at a ship's goal. The ring can be dragged to another place. A tap on it switches whether
// the ship flies there ahead or sideways.
bool BattleGestures::OnGoalAction(Ship& ship, ACTION_TYPE action) {
    using enum ACTION_TYPE;
    // For this many seconds after an order, taps on the ship's goal are ignored, as they belong to the double tap that
    // gave the order.
    constexpr float SAME_TAP = 0.6f;
    if (InputManager::Inst().HasBeenDragged()) return action == ActivateCombatNode && BeginShipDrag(ship, Drag::MOVE);
    const bool isTap = action == OpenSpaceMoveSelectedShipsToPosition || action == OpenSpaceSelectedShipsToPosition
        || action == Toggle;
    if (!isTap) return false;
    if (ship.OrderLine().Age() < SAME_TAP) return true;
    // the order sends the primary ship to the goal, so this ship becomes the primary one
    mView.Orders().SelectShip(ship, true, BattleOrders::Voice::SILENT);
    mView.Orders().MoveSelectedShipsToLocation(
        *ship.OrderLine().Goal(), ship.OrderLine().GetWay() == ShipOrderLine::Way::AHEAD);
    return true;
}

Vector2 BattleGestures::PointerWorldPosition() const {
    return mView.ScreenToGamePos(InputManager::Inst().AbsoluteCurrentPosition(), mView.GameCamera());
}

Vector2 BattleGestures::PressedWorldPosition() const {
    return mView.ScreenToGamePos(InputManager::Inst().AbsoluteDownPosition(), mView.GameCamera());
}

ControlledEntity* BattleGestures::EnemyAt(const Vector2& place) const {
    for (const WeakRef<Ship>& ship : mView.AllShips()) {
        if (!ship || !ship->ShipController() || ship->ShipController()->IsFriendlySide() || ship->IsDead()) continue;
        if (distance(ship->Pos(), place) < ship->Length() / 2) return ship.Get();
    }
    for (const auto& module : mView.BattleController().Modules()) {
        ControlledEntity* building = module->IsTarget() ? mView.GetEntityFromController(*module) : nullptr;
        if (building && building->AbsArea().Contains(place)) return building;
    }
    return nullptr;
}

// ---- Drags ----

bool BattleGestures::BeginShipDrag(Ship& ship, Drag drag) {
    if (drag == Drag::MOVE && InputManager::Inst().HasKey(INPUT_TYPE::TouchDoubleDown)) return false;
    if (drag == Drag::MOVE && !mView.Orders().Rules.CanDragShips) return true;
    if (!mView.Orders().IsShipSelected(ship)) mView.Orders().SelectOnlyThisShip(ship);
    // makes this ship the primary one, even if it is selected already
    else mView.Orders().SelectShip(ship, true, BattleOrders::Voice::SILENT);
    Begin(drag);
    mDragged = &ship;
    if (drag == Drag::TURN) mView.Orders().OnShipHeld.Raise(ship, true);
    return true;
}

void BattleGestures::Begin(Drag drag) {
    End();
    mDrag = drag;
    mStart = PressedWorldPosition();
    mHasTakenBack = false;
    mLock = InputManager::Inst().LockCurrent();
    ShowTouch();
    if (drag == Drag::LASSO) {
        const bool isSecondTap = InputManager::Inst().HasKey(INPUT_TYPE::TouchDoubleDown);
        mFirstTapTime = isSecondTap ? TimeManager::GetTimeSeconds() - InputManager::DOUBLE_CLICK_MAX_TIME : NEVER;
        mLasso = New<Lasso>();
        mLasso->AddPoint(mStart);
    } else if (drag == Drag::RECTANGLE) {
        for (int side = 0; side < 4; ++side) mSides.push_back(GameFactory::Inst().CreateShape("linelasso", "ui"));
    } else mArrow = GameFactory::Inst().CreateShape("directionarrow", "ui");
}

void BattleGestures::ShowArrow(const Vector2& from, const Vector2& to, const Color32& color, float dt) {
    if (!mArrow) return;
    mArrow->SetLine(from, to);
    mArrow->SetColor(color);
    mArrow->Update(dt);
}

void BattleGestures::ShowRectangle(float dt) {
    const Vector2 end = PointerWorldPosition(), corners[] = {mStart, {end.x, mStart.y}, end, {mStart.x, end.y}};
    for (size_t side = 0; side < mSides.size(); ++side) {
        mSides[side]->SetLine(corners[side], corners[(side + 1) % 4]);
        mSides[side]->Update(dt);
    }
}

void BattleGestures::Follow(float dt) {
    // the finger may have left the screen before the drag began
    const InputManager& input = InputManager::Inst();
    if (input.IsTouchInput() && input.NumberOfFingersDown() == 0) return Finish();
    const Vector2 end = PointerWorldPosition();
    if (mDrag == Drag::LASSO) {
        // If the loop began with a double tap, the first tap may have sent ships to this place. That order is taken
        // back.
        if (input.HasBeenDragged() && mView.Orders().TakeBackMoveSince(std::exchange(mFirstTapTime, NEVER)))
            mHasTakenBack = true;
        return void(mLasso->AddPoint(end));
    }
    if (mDrag == Drag::RECTANGLE) return ShowRectangle(dt);
    if (mDrag == Drag::MOVE_AND_TURN)
        return ShowArrow(mStart, end, distance(mStart, end) < MIN_LENGTH ? TOO_SHORT : MOVES, dt);
    if (!mDragged || !mView.Orders().CanOrder(*mDragged)) return End();
    if (mDrag == Drag::TURN)
        return ShowArrow(mDragged->Pos(), end, distance(mDragged->Pos(), end) < MIN_LENGTH ? TOO_SHORT : MOVES, dt);
    const ControlledEntity* enemy = EnemyAt(end);
    ShowArrow(mDragged->Pos(), enemy ? enemy->AbsArea().Center() : end, enemy ? ATTACKS : MOVES, dt);
}

void BattleGestures::Finish() {
    const Vector2 start = mStart, end = PointerWorldPosition();
    const Drag drag = mDrag;
    const Ref<Ship> ship = mDragged.Hold();
    const Ref<Lasso> lasso = mLasso;
    const std::vector<Vector2> loop = lasso ? lasso->Points() : std::vector<Vector2>();
    End();
    BattleOrders& orders = mView.Orders();
    switch (drag) {
        case Drag::NONE: return;
        case Drag::MOVE:
            if (ship) FinishMove(*ship, end);
            return;
        case Drag::TURN:
            if (ship && distance(ship->Pos(), end) >= MIN_LENGTH) orders.RotateSelectedShipsToFacePoint(end);
            return;
        case Drag::MOVE_AND_TURN:
            if (distance(start, end) < MIN_LENGTH
                || !orders.Rules.AllowsMove(TutorialBattleRestrictions::MovementType::Rotate, start))
                return;
            orders.MoveSelectedShipsToLocation(start);
            return orders.RotateSelectedShipsAlong(end - start);
        case Drag::LASSO:
            return SelectWithin([&](const Ship& own) { return MathUtils::IsPointInPolygon(own.Pos(), loop); });
        case Drag::RECTANGLE:
            return SelectWithin([area = Rect::Between(min(start, end), max(start, end))](const Ship& own) {
                const Vector2 reach(own.Length() / 4);
                return area.Overlaps(Rect::Between(own.Pos() - reach, own.Pos() + reach));
            });
    }
}

// Gives the order that belongs to an arrow from a ship to `end`. If the arrow ends on the ship itself, the ship's
// present order is cancelled.
void BattleGestures::FinishMove(Ship& ship, const Vector2& end) {
    if (distance(end, ship.Pos()) < ship.Length() / 2) {
        if (ship.OrderLine().Goal()) mView.Orders().CancelActionsOnSelectedShips();
        return;
    }
    if (const ControlledEntity* enemy = EnemyAt(end)) mView.Orders().SelectedShipsAttackTarget(*enemy);
    else mView.Orders().MoveSelectedShipsToLocation(end);
}

// Selects the ships within an area. If there are none, the selection doesn't change.
void BattleGestures::SelectWithin(const std::function<bool(const Ship&)>& isWithin) {
    std::vector<Ship*> found;
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship && mView.Orders().CanOrder(*ship) && isWithin(*ship)) found.push_back(ship.Get());
    const bool hasTakenBack = std::exchange(mHasTakenBack, false);
    if (found.empty() && hasTakenBack) mView.Orders().GiveMoveAgain();
    if (found.empty()) return;
    mView.Orders().UnselectAllShips();
    for (Ship* ship : found) mView.Orders().SelectShip(*ship, true);
}

// Called when the input manager gives the input to another object, such as a dialog. An unfinished loop or rectangle
// still selects its ships, but an unfinished order isn't given.
void BattleGestures::OnLockRemoved() { mDrag == Drag::LASSO || mDrag == Drag::RECTANGLE ? Finish() : End(); }

void BattleGestures::End() {
    const Drag ended = std::exchange(mDrag, Drag::NONE);
    if (ended == Drag::NONE) return;
    if (ended == Drag::TURN && mDragged) mView.Orders().OnShipHeld.Raise(*mDragged, false);
    SafeDispose(mArrow);
    SafeDispose(mLasso);
    for (const Ref<GfxShape>& side : std::exchange(mSides, {})) side->Dispose();
    mDragged = nullptr;
    InputManager::Inst().UnlockMe(std::exchange(mLock, nullptr));
}

}  // namespace qd
