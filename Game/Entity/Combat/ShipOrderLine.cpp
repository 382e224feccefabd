#include "Game/Entity/Combat/ShipOrderLine.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Math/MathUtils.h"

namespace qd {

void ShipOrderLine::GoTo(const Vector2& place, Way way) {
    mGoal = place;
    mWay = way;
    mAge = 0;
    mTarget = NOBODY;
}

void ShipOrderLine::Attack(int target, Means means) {
    mGoal.reset();
    mMeans = means;
    mTarget = target;
}

void ShipOrderLine::Stop() {
    mGoal.reset();
    mTarget = NOBODY;
}

void ShipOrderLine::Dispose() {
    SafeDispose(mLine);
    SafeDispose(mEnd);
    Disposable::Dispose();
}

void ShipOrderLine::Update(
    const Vector2& ship, const Vector2& aside, float radius, std::optional<Vector2> attacked, bool isShown, float dt) {
    static constexpr Color32 MOVES(0xBD, 0xEE, 0xFF, 170), ATTACKS(0xFF, 0x9A, 0x6B, 190);
    constexpr float ARRIVED = 30;
    mAge += dt;
    if (mTarget != NOBODY && !attacked) Stop();
    if (mGoal && distance(ship - aside, *mGoal) < ARRIVED) Stop();
    const std::optional<Vector2> end = mGoal ? mGoal : attacked;
    if (!end || !isShown || distance(ship, *end) < radius) {
        if (mLine) mLine->SetVisible(false);
        if (mEnd) mEnd->SetVisible(false);
        return;
    }
    Show(ship + Normalized(*end - ship) * radius, *end, mGoal ? MOVES : ATTACKS, dt);
    // A mark at the line's end shows the place to which the ship flies. A target has a ring around it instead.
    if (mEnd) mEnd->SetVisible(mGoal.has_value());
}

void ShipOrderLine::Show(const Vector2& from, const Vector2& to, const Color32& color, float dt) {
    constexpr float SIZE = 16, WIDTH = 5;
    if (!mLine) mLine = GameFactory::Inst().CreateShape("lineshipmovement", "shipsbot");
    if (!mEnd) mEnd = GameFactory::Inst().CreateShape("shipring/edge", "shipsbot");
    if (!mLine || !mEnd) return;
    mLine->SetVisible(true);
    mLine->SetColor(color);
    mLine->SetLine(from, to);
    mLine->Update(dt);
    mEnd->SetColor(color);
    mEnd->SetArcPosition(to.x, to.y);
    const float inside = mWay == Way::STRAFE ? 0 : SIZE - WIDTH;
    mEnd->SetArcRadiuses(inside, inside * MathUtils::SQRT1_2, SIZE + WIDTH, (SIZE + WIDTH) * MathUtils::SQRT1_2);
}

}  // namespace qd
