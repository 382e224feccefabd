#include "Game/Views/BattleOrders.h"
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/CombatView.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "QDProto/BattleCommands.h"

namespace qd {

using namespace BattleCommandExtentions;

void BattleOrders::Dispose() {
    EndDrag();
    mSelectedShips.clear();
    Disposable::Dispose();
}
void BattleOrders::Update(float dt) {
    std::erase_if(mSelectedShips, [&](const WeakRef<Ship>& ship) { return !ship || !CanLead(*ship); });
    if (mDrag != Drag::NONE) FollowDrag(dt);
    MarkTargets();
}

// ---- Choosing ----

// Ships that were made in the battle lead themselves.
bool BattleOrders::CanLead(const Ship& ship) const {
    const CombatShipController* controller = ship.ShipController();
    return controller && controller->Owner.IsPlayerOwnShip && !controller->IsPlayerSpawnShip.Get() && !ship.IsDead() && !ship.HasEscaped();
}
bool BattleOrders::IsShipSelected(const Ship& ship) const {
    return std::ranges::any_of(mSelectedShips, [&](const WeakRef<Ship>& one) { return one.Get() == &ship; });
}
void BattleOrders::SelectShip(Ship& ship, bool select, Voice voice) {
    if (select && !CanLead(ship)) return;
    const bool wasSelected = std::erase_if(mSelectedShips, [&](const WeakRef<Ship>& one) { return one.Get() == &ship; });
    if (select) mSelectedShips.emplace_back(&ship);
    ship.SetChosen(select);
    if (wasSelected == select) return;
    if (select) Speak("voshipselect", voice);
    OnShipSelected.Raise(ship, select);
}
void BattleOrders::UnselectAllShips(const Ship* except) {
    for (const WeakRef<Ship>& ship : std::vector(mSelectedShips))
        if (ship && ship.Get() != except) SelectShip(*ship, false);
}
void BattleOrders::SelectOnlyThisShip(Ship& ship) {
    UnselectAllShips(&ship);
    SelectShip(ship, true);
}
void BattleOrders::SelectAllShips() {
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship) SelectShip(*ship, true, Voice::SILENT);
}
void BattleOrders::SelectAllShipsOfType(std::string_view category) {
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship && ship->Controller() && ship->Controller()->Node().GetValueOrElse("type.uiCategory", "") == category) SelectShip(*ship, true, Voice::SILENT);
}
bool BattleOrders::AreAllShipsSelected() const {
    return std::ranges::all_of(mView.AllShips(), [&](const WeakRef<Ship>& ship) { return !ship || !CanLead(*ship) || IsShipSelected(*ship); });
}

// ---- Orders ----

void BattleOrders::Send(const std::function<void(Command&, Ship&)>& add) {
    Command command;
    for (const WeakRef<Ship>& ship : mSelectedShips)
        if (ship && CanLead(*ship)) add(command, *ship);
    IBattleComms* comms = mView.BattleController().Comms().Get();
    if (comms && !command.unitCommands.empty()) comms->SendCommand(command);
}
static int IdOf(const Ship& ship) { return static_cast<int>(ship.ShipController()->ServerIndex()); }

// The primary ship goes exactly there, the others as far from it as they are now.
void BattleOrders::MoveSelectedShipsToLocation(const Vector2& place, bool strafe) {
    if (mSelectedShips.empty()) return;
    const Vector2 way = place - mSelectedShips.back()->Pos();
    const bool isHeld = !mView.BattleController().Facts().CanEscape;
    Send([&](Command& command, Ship& ship) {
        const Vector2 wanted = ship.Pos() + way, goal = isHeld ? mView.Area().ClampPosition(ship.Pos(), wanted) : wanted;
        const Vector2 there = mView.Iso().isoToServerCoords(goal);
        AddMoveCommand(command, IdOf(ship), there.x, there.y, ANY_DIRECTION, strafe);
        ship.Course().GoTo(goal);
    });
    mView.Music().BeginFight();
    Speak("voshipmove");
    AudioEngine::PlayBank("shipmovestart", mSelectedShips.back()->Controller(), {mSelectedShips.back()->Pos(), 0});
}
void BattleOrders::RotateSelectedShipsToFacePoint(const Vector2& point) {
    Send([&](Command& command, Ship& ship) {
        const Vector2 way = mView.Iso().isoToServerCoords(point - ship.Pos());
        AddRotationCommand(command, IdOf(ship), std::atan2(way.y, way.x), false);
    });
}
void BattleOrders::SelectedShipsAttackTarget(const Ship& target) {
    if (mSelectedShips.empty() || !target.ShipController()) return;
    Send([&](Command& command, Ship& ship) {
        AddAttackCommand(command, IdOf(ship), IdOf(target));
        ship.Course().Attack(IdOf(target));
    });
    Speak("voshipattack");
}
void BattleOrders::SelectedShipsSetPrimaryTarget(const Ship& target) {
    if (mSelectedShips.empty() || !target.ShipController()) return;
    const bool isAgain = std::ranges::all_of(mSelectedShips, [&](const WeakRef<Ship>& ship) { return !ship || ship->Course().Target() == IdOf(target); });
    const int id = isAgain ? ShipCourse::NOBODY : IdOf(target);
    Send([&](Command& command, Ship& ship) {
        AddPrimaryTargetCommand(command, IdOf(ship), id);
        ship.Course().Attack(id);
    });
    if (!isAgain) Speak("voshipprimarytargetacquired");
}
void BattleOrders::CancelActionsOnSelectedShips() {
    Send([](Command& command, Ship& ship) {
        AddCancelCommand(command, IdOf(ship));
        ship.Course().Stop();
    });
}
void BattleOrders::Speak(std::string_view line, Voice voice) const {
    const Ship* ship = mSelectedShips.empty() ? nullptr : mSelectedShips.back().Get();
    if (voice == Voice::SILENT || !ship || !ship->ShipController()) return;
    VoiceActor::Inst().Play(ship->ShipController()->Owner.VoiceActor, line, ship->Controller(), {ship->Pos(), 0});
}
void BattleOrders::MarkTargets() const {
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship) ship->ShowReach(!mSelectedShips.empty() && mSelectedShips.back().Get() == ship.Get());
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship && ship->ShipController())
            ship->SetTargeted(IsTarget(*ship));
}
bool BattleOrders::IsTarget(const Ship& ship) const {
    return std::ranges::any_of(mSelectedShips, [id = IdOf(ship)](const WeakRef<Ship>& own) { return own && own->Course().Target() == id; });
}
bool BattleOrders::IsWatched(const Ship& ship) const {
    const CombatShipController* controller = ship.ShipController();
    return controller && (controller->Owner.IsPlayerOwnShip || IsTarget(ship));
}

// ---- Fingers on ships ----

bool BattleOrders::OnShipAction(Ship& ship, ACTION_TYPE action) {
    if (!ship.ShipController() || ship.IsDead() || mView.BattleController().IsPlayerSpectator() || mView.BattleController().IsReplay()) return false;
    if (ship.ShipController()->Owner.IsPlayerOwnShip) return CanLead(ship) && OnOwnShipAction(ship, action);
    return !ship.ShipController()->IsFriendlySide() && OnEnemyAction(ship, action);
}
bool BattleOrders::OnOwnShipAction(Ship& ship, ACTION_TYPE action) {
    using enum ACTION_TYPE;
    const bool isTap = !InputManager::Inst().HasBeenDragged();
    if (action == ActivateCombatNode && !isTap) return BeginDrag(ship, Drag::MOVE), true;
    if ((action == DragRotateStart || action == DragRotateStartSecondary) && IsShipSelected(ship)) return BeginDrag(ship, Drag::TURN), true;
    if (!isTap) return false;
    if (action == SelectShipAdd) SelectShip(ship, true);
    else if (action == SelectShipIndividual) SelectOnlyThisShip(ship);
    else if (action == SelectShipToggle) SelectShip(ship, !IsShipSelected(ship));
    else if (action == SelectAllOfType) SelectAllShipsOfType(ship.Controller()->Node().GetValueOrElse("type.uiCategory", ""));
    else return false;
    return true;
}
bool BattleOrders::OnEnemyAction(const Ship& ship, ACTION_TYPE action) {
    using enum ACTION_TYPE;
    if (InputManager::Inst().HasBeenDragged()) return false;
    const bool isSwapped = InputManager::Inst().IsTouchInput() && ClientSettingsManager::Inst().GetSettingOrElse("interface.swaptargetcontrols", true);
    if (action == (isSwapped ? SetPrimaryTarget : SetAttackTarget)) return SelectedShipsAttackTarget(ship), true;
    if (action == (isSwapped ? SetAttackTarget : SetPrimaryTarget)) return SelectedShipsSetPrimaryTarget(ship), true;
    return false;
}

// ---- Fingers on empty space ----

bool BattleOrders::OnEmptySpaceAction(ACTION_TYPE action) {
    using enum ACTION_TYPE;
    if (mDrag != Drag::NONE) {
        if (InputManager::Inst().IsReleaseAction()) FinishDrag();
        return true;
    }
    if (action == SelectAll) return SelectAllShips(), true;
    if (mSelectedShips.empty() || InputManager::Inst().HasBeenDragged()) return false;
    if (action == OpenSpaceMoveSelectedShipsToPosition || action == OpenSpaceSelectedShipsToPosition) return MoveSelectedShipsToLocation(PointerPlace()), true;
    if (action == OpenSpaceStrafeSelectedShipsToPosition) return MoveSelectedShipsToLocation(PointerPlace(), true), true;
    if (action == CancelAction) return CancelActionsOnSelectedShips(), true;
    return false;
}
Vector2 BattleOrders::PointerPlace() const { return mView.ScreenToGamePos(InputManager::Inst().AbsoluteCurrentPosition(), mView.GameCamera()); }
Ship* BattleOrders::EnemyAt(const Vector2& place) const {
    for (const WeakRef<Ship>& ship : mView.AllShips()) {
        if (!ship || !ship->ShipController() || ship->ShipController()->IsFriendlySide() || ship->IsDead()) continue;
        if (distance(ship->Pos(), place) < ship->Length() / 2) return ship.Get();
    }
    return nullptr;
}

// ---- An arrow that is drawn from a ship ----

void BattleOrders::BeginDrag(Ship& ship, Drag drag) {
    if (!IsShipSelected(ship)) SelectOnlyThisShip(ship);
    else SelectShip(ship, true, Voice::SILENT);         // the primary one now
    mDrag = drag;
    mDragged = &ship;
    mLock = InputManager::Inst().LockCurrent();
    mArrow = GameFactory::Inst().CreateShape("directionarrow", "ui");
}
void BattleOrders::FollowDrag(float dt) {
    static constexpr Color32 MOVES(0xBD, 0xEE, 0xFF), ATTACKS(0xFF, 0x7A, 0x40);
    if (!mDragged || !CanLead(*mDragged)) return EndDrag();
    if (!mArrow) return;
    const Vector2 end = PointerPlace();
    const Ship* enemy = mDrag == Drag::MOVE ? EnemyAt(end) : nullptr;
    mArrow->SetLine(mDragged->Pos(), enemy ? enemy->Pos() : end);
    mArrow->SetColor(enemy ? ATTACKS : MOVES);
    mArrow->Update(dt);
}
// What is dropped on its own ship was only tried.
void BattleOrders::FinishDrag() {
    const Vector2 end = PointerPlace();
    const Drag drag = mDrag;
    const Ref<Ship> ship = mDragged.Hold();
    EndDrag();
    if (!ship || distance(end, ship->Pos()) < ship->Length() / 2) return;
    if (drag == Drag::TURN) return RotateSelectedShipsToFacePoint(end);
    if (const Ship* enemy = EnemyAt(end)) SelectedShipsAttackTarget(*enemy);
    else MoveSelectedShipsToLocation(end);
}
void BattleOrders::EndDrag() {
    if (std::exchange(mDrag, Drag::NONE) == Drag::NONE) return;
    SafeDispose(mArrow);
    mDragged = nullptr;
    InputManager::Inst().UnlockMe(std::exchange(mLock, nullptr));
}

}  // namespace qd
