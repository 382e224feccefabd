#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// What the player has ordered a ship to do, as a line on the ground: dashes to where it goes, or to whom it attacks. It
// is there with the tap, before the server has heard of it, and goes when the ship has arrived.
class ShipCourse : public Disposable {
public:
    static constexpr int NOBODY = -1;
    enum class Way { AHEAD, STRAFE };  // a strafing ship keeps its heading
    enum class Means { ATTACK, AIM };  // who only aims doesn't go there
    void GoTo(const Vector2& place, Way way = Way::AHEAD);
    void Attack(int target, Means means = Means::ATTACK);  // by the server's number
    void Stop();
    int Target() const { return mTarget; }
    Means GetMeans() const { return mMeans; }
    std::optional<Vector2> Goal() const { return mGoal; }
    Way GetWay() const { return mWay; }
    float Age() const { return mAge; }  // seconds since that order
    // Once a frame. `attacked` is where its target is; none: it has gone.
    void Update(const Vector2& ship, float radius, std::optional<Vector2> attacked, bool isShown, float dt);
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
