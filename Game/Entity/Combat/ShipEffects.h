#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Math/Vector.h"
#include <span>
#include <vector>

namespace qd {

// The effects around a ship, beyond those of its engines: how it comes, burns and ends.
class ShipEffects {
public:
    void Init(std::vector<Vector3> spots) { mSpots = std::move(spots); }        // of its model, where it may burn
    void WarpIn(const Vector2& place, float size);      // sizes are half of its length on the display
    void Explode(const Vector2& place, float size);     // goes on by itself
    void Hit(const Vector2& place, bool isShielded) const;
    void Update(const Vector3& place, const Quaternion& rotation, float scale, float health);
    void SetVisible(bool value);
    void End();                                         // the fires; nothing burns any more
private:
    std::vector<Vector3> mSpots;
    std::vector<FxHandle> mFires;                       // at the first of them
};

}  // namespace qd
