#pragma once
#include "Lib/Engine/Event/ActionType.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class CombatView;
class ControlledEntity;
class IEvent;
class Ship;

// A loop that a finger draws on the ground, to choose what lies in it.
class Lasso : public Disposable {
public:
    static constexpr float MINIMUM_DRAG_DISTANCE = 20;
    bool AddPoint(const Vector2& point);  // false: it is too near, or the loop has closed
    bool IsPointInLasso(const Vector2& point) const;
    bool LassoClosed() const { return mLassoClosed; }  // it has crossed itself
    const std::vector<Vector2>& Points() const { return mPoints; }
    void Dispose() override;
private:
    std::vector<Vector2> mPoints;
    std::vector<Ref<GfxShape>> mLines;
    bool mLassoClosed = false;
};

// What fingers do in a battle: taps choose ships and give them orders, arrows say where they go or look, loops and
// rectangles choose several.
class BattleGestures : public Disposable {
public:
    explicit BattleGestures(CombatView& view) : mView(view) {}
    void Dispose() override;  // a gesture that goes on ends without an order
    void Update(float dt);    // once a frame
    bool OnShipAction(Ship& ship, ACTION_TYPE action);
    bool OnTargetAction(const ControlledEntity& target, ACTION_TYPE action);  // an enemy's ship or building
    bool OnEmptySpaceAction(ACTION_TYPE action);
    void OnLockRemoved();  // something else takes the finger's events
    bool IsDragging() const { return mDrag != Drag::NONE; }
private:
    // An arrow from a ship to where it goes or looks, one from a place to where the ships there will look, and two ways
    // to choose several ships.
    enum class Drag { NONE, MOVE, TURN, MOVE_AND_TURN, LASSO, RECTANGLE };
    static constexpr float MIN_LENGTH = 150;  // of an arrow that turns ships
    static constexpr double NEVER = 1e9;      // later than any time of the clock
    bool CanOrder() const;
    void ShowTouch() const;
    bool OnOwnShipAction(Ship& ship, ACTION_TYPE action);
    bool BeginShipDrag(Ship& ship, Drag drag);  // false: the finger begins a loop
    void Begin(Drag drag);
    void Follow(float dt);
    void Finish();  // gives the order
    bool YieldToZoom();
    bool IsSecondTap() const;
    void End();  // gives no order
    void ShowArrow(const Vector2& from, const Vector2& to, const Color32& color, float dt);
    void ShowRectangle(float dt);
    void FinishMove(Ship& ship, const Vector2& end);
    void SelectWithin(const std::function<bool(const Ship& ship)>& isWithin);
    Ship* ShipGoingTo(const Vector2& place) const;
    bool OnGoalAction(Ship& ship, ACTION_TYPE action);
    Vector2 PointerPlace() const;
    Vector2 PressedPlace() const;  // where the pointer went down
    ControlledEntity* EnemyAt(const Vector2& place) const;

    CombatView& mView;
    Drag mDrag = Drag::NONE;
    Vector2 mStart{0};
    // When the first of the two taps that begin a loop was made. A move that was ordered since then came from that tap.
    double mTapped = NEVER;
    bool mHasTakenBack = false;  // whether the order of that tap was taken back
    WeakRef<Ship> mDragged;
    IEvent* mLock = nullptr;
    Ref<GfxShape> mArrow;
    Ref<Lasso> mLasso;
    std::vector<Ref<GfxShape>> mSides;  // of the rectangle
};

}  // namespace qd
