#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The line on the ground that shows a ship's order: dashes to its goal or to its target. It appears at once when the
// player gives the order, and disappears when the ship arrives.
class ShipOrderLine : public Disposable {
public:
    static constexpr int NOBODY = -1;
    enum class Way { AHEAD, STRAFE };  // a ship that strafes flies sideways and keeps its heading
    enum class Means { ATTACK, AIM };  // a ship that only aims doesn't fly to its target
    void GoTo(const Vector2& place, Way way = Way::AHEAD);
    void Attack(int target, Means means = Means::ATTACK);  // `target` is the server's number of a ship or building
    void Stop();
    int Target() const { return mTarget; }
    Means GetMeans() const { return mMeans; }
    std::optional<Vector2> Goal() const { return mGoal; }
    Way GetWay() const { return mWay; }
    float Age() const { return mAge; }  // seconds since the last order to move was given
    // Call this once a frame. `ship` is where the ship is drawn, which can be `aside` of its own position. `attacked`
    // is the position of the target, or nothing if the target no longer exists.
    void Update(const Vector2& ship, const Vector2& aside, float radius, std::optional<Vector2> attacked, bool isShown,
        float dt);
    void Dispose() override;
private:
    void Show(const Vector2& from, const Vector2& to, const Color32& color, float dt);
    std::optional<Vector2> mGoal;
    Way mWay = Way::AHEAD;
    Means mMeans = Means::ATTACK;
    float mAge = 0;
    int mTarget = NOBODY;
    Ref<GfxShape> mLine, mEnd;
};

}  // namespace qd
