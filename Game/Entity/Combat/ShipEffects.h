#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Math/Vector.h"
#include <array>
#include <string_view>
#include <vector>

namespace qd {

// The effects around a ship, apart from its engines: arrival, departure, fires, hits and the explosion.
class ShipEffects {
public:
    // `spots` are the points of the model at which fires may burn
    void Init(std::vector<Vector3> spots) { mSpots = std::move(spots); }
    // `size` is half of the ship's length on the display, here and in `Explode`
    void WarpIn(const Vector2& place, float size) const;
    void WarpOut(const Vector2& place, float size) const;
    void Explode(const Vector2& place, float size);
    void Hit(const Vector2& place, bool isShielded);
    enum Kind { SPAWNING, PHASE_SYNC, KINDS };
    // Shows an effect that moves with the ship, in place of the last effect of this kind. An empty name only removes
    // the last one. With 0 seconds the effect has no end.
    void ShowWith(Kind kind, std::string_view effect, float intensity, float seconds = 0);
    void Update(const Vector3& place, const Quaternion& rotation, float scale, float health);
    void SetVisible(bool value);
    void End();  // ends all effects but explosions
private:
    double mShieldLitAt = 0;  // game time in seconds
    std::vector<Vector3> mSpots;
    std::vector<FxHandle> mFires;
    struct AttachedEffect {
        FxHandle Fx;
        double Ends = 0;  // game time in seconds; 0: the effect stays until another one is shown
    };
    std::array<AttachedEffect, KINDS> mAttached;
};

}  // namespace qd
