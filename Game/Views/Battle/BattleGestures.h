#pragma once
#include "Lib/Engine/Event/ActionType.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class CombatView;
class ControlledEntity;
class IEvent;
class Ship;

// A loop that a finger draws on the ground to select the ships in it.
class Lasso : public Disposable {
public:
    static constexpr float MINIMUM_DRAG_DISTANCE = 20;
    // false if the point is too near to the last one, or the loop is already closed
    bool AddPoint(const Vector2& point);
    bool IsPointInLasso(const Vector2& point) const;
    bool LassoClosed() const { return mLassoClosed; }  // true once the line has crossed itself
    const std::vector<Vector2>& Points() const { return mPoints; }
    void Dispose() override;
private:
    std::vector<Vector2> mPoints;
    std::vector<Ref<GfxShape>> mLines;
    bool mLassoClosed = false;
};

// The player's touches in a battle: taps select ships and give them orders, arrows show where ships go or look, loops
// and rectangles select several ships.
class BattleGestures : public Disposable {
public:
    explicit BattleGestures(CombatView& view) : mView(view) {}
    void Dispose() override;
    void Update(float dt);
    bool OnShipAction(Ship& ship, ACTION_TYPE action);
    bool OnTargetAction(const ControlledEntity& target, ACTION_TYPE action);  // a tap on an enemy's ship or building
    bool OnEmptySpaceAction(ACTION_TYPE action);
    void OnLockRemoved();  // call it when the input manager gives the input to another object
    bool IsDragging() const { return mDrag != Drag::NONE; }
private:
    // What the player draws. `MOVE`, `TURN`: an arrow from a ship to where it goes or looks. `MOVE_AND_TURN`: an arrow
    // from the ships' goal to where they will look. `LASSO`, `RECTANGLE`: an outline that selects the ships in it.
    enum class Drag { NONE, MOVE, TURN, MOVE_AND_TURN, LASSO, RECTANGLE };
    static constexpr float MIN_LENGTH = 150;  // in game units; shorter arrows don't turn ships
    static constexpr double NEVER = 1e9;
    bool CanOrder() const;
    void ShowTouch() const;
    bool OnOwnShipAction(Ship& ship, ACTION_TYPE action);
    bool BeginShipDrag(Ship& ship, Drag drag);  // returns false if the finger begins a loop instead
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
    Vector2 PointerWorldPosition() const;
    Vector2 PressedWorldPosition() const;
    ControlledEntity* EnemyAt(const Vector2& place) const;

    CombatView& mView;
    Drag mDrag = Drag::NONE;
    Vector2 mStart{0};
    // When the first tap of a double tap was made. If the player then draws a loop, all orders to move since this time
    // are taken back, as the tap wasn't meant to send ships.
    double mFirstTapTime = NEVER;
    // whether an order to move was taken back; the ships get it again if the loop selects none
    bool mHasTakenBack = false;
    WeakRef<Ship> mDragged;
    IEvent* mLock = nullptr;
    Ref<GfxShape> mArrow;
    Ref<Lasso> mLasso;
    std::vector<Ref<GfxShape>> mSides;  // the sides of the rectangle that selects ships
};

}  // namespace qd
