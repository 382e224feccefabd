#pragma once
#include "Lib/Engine/Event/ActionType.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatView;
class IEvent;
class Ship;

// Which ships the player has chosen in a battle, and what they order them: by fingers on ships and on empty space, or by the battle's display.
// All is seen and heard with the tap; the server's answer only moves the ships.
class BattleOrders : public Disposable {
public:
    explicit BattleOrders(CombatView& view) : mView(view) {}
    void Dispose() override;
    void Update(float dt);                              // once a frame

    // ---- Choosing ----

    enum class Voice { SPEAKS, SILENT };
    const std::vector<WeakRef<Ship>>& SelectedShips() const { return mSelectedShips; }         // the last one is the primary one
    bool IsShipSelected(const Ship& ship) const;
    void SelectShip(Ship& ship, bool select, Voice voice = Voice::SPEAKS);
    void SelectOnlyThisShip(Ship& ship);
    void SelectAllShips();                              // of the player
    void SelectAllShipsOfType(std::string_view category);
    void UnselectAllShips(const Ship* except = nullptr);
    bool AreAllShipsSelected() const;
    bool IsWatched(const Ship& ship) const;             // the player's own, or what the chosen ones attack
    Event<Ship&, bool> OnShipSelected;                  // or no longer

    // ---- Orders to all that are chosen: places are those of the display ----

    void MoveSelectedShipsToLocation(const Vector2& place, bool strafe = false);       // they keep their formation
    void RotateSelectedShipsToFacePoint(const Vector2& point);
    void SelectedShipsAttackTarget(const Ship& target);
    void SelectedShipsSetPrimaryTarget(const Ship& target);     // for all guns that reach it; the same one again: they choose themselves
    void CancelActionsOnSelectedShips();

    // ---- Fingers ----

    bool OnShipAction(Ship& ship, ACTION_TYPE action);
    bool OnEmptySpaceAction(ACTION_TYPE action);
    void OnLockRemoved() { EndDrag(); }
    bool IsDragging() const { return mDrag != Drag::NONE; }
private:
    enum class Drag { NONE, MOVE, TURN };
    bool OnOwnShipAction(Ship& ship, ACTION_TYPE action);
    bool OnEnemyAction(const Ship& ship, ACTION_TYPE action);
    bool CanLead(const Ship& ship) const;
    void BeginDrag(Ship& ship, Drag drag);
    void FollowDrag(float dt);
    void FinishDrag();
    void EndDrag();
    Vector2 PointerPlace() const;
    Ship* EnemyAt(const Vector2& place) const;
    void Send(const std::function<void(comms::client::Command& command, Ship& ship)>& add);
    void Speak(std::string_view line, Voice voice = Voice::SPEAKS) const;
    bool IsTarget(const Ship& ship) const;
    void MarkTargets() const;

    CombatView& mView;
    std::vector<WeakRef<Ship>> mSelectedShips;
    Drag mDrag = Drag::NONE;
    WeakRef<Ship> mDragged;
    IEvent* mLock = nullptr;
    Ref<GfxShape> mArrow;
};

}  // namespace qd
