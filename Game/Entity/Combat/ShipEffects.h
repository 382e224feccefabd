#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Math/Vector.h"
#include <array>
#include <string_view>
#include <vector>

namespace qd {

// The effects around a ship, beyond those of its engines: how it comes, burns and ends.
class ShipEffects {
public:
    void Init(std::vector<Vector3> spots) { mSpots = std::move(spots); }  // of its model, where it may burn
    void WarpIn(const Vector2& place, float size) const;                  // sizes are half of its length on the display
    void WarpOut(const Vector2& place, float size) const;
    void Explode(const Vector2& place, float size);  // goes on by itself
    void Hit(const Vector2& place, bool isShielded);
    enum Kind { SPAWNING, PHASE_SYNC, KINDS };
    // Shows an effect that moves with the ship, and ends the last one of its kind. An empty name only ends that. With 0
    // seconds the effect stays until the next call.
    void ShowWith(Kind kind, std::string_view effect, float intensity, float seconds = 0);
    void Update(const Vector3& place, const Quaternion& rotation, float scale, float health);
    void SetVisible(bool value);
    void End();  // all but explosions
private:
    double mShieldLitAt = 0;  // seconds of the game
    std::vector<Vector3> mSpots;
    std::vector<FxHandle> mFires;  // at the first of `mSpots`
    struct Companion {
        FxHandle Fx;
        double Ends = 0;  // seconds of the game; 0: when it is told to
    };
    std::array<Companion, KINDS> mCompanions;
};

}  // namespace qd
