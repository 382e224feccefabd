#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

class ScrollCamera;
class Ship;

// Chooses how large and where ships are shown. They are drawn larger than they are, above all from afar, as long as
// there is room. Ships that fight close together are drawn a little beside their places, so that they don't cover each
// other. Large ships are moved less.
class BattleSpacing {
public:
    void Update(const std::vector<WeakRef<Ship>>& ships, const ScrollCamera& camera, float dt);
private:
    void Grow(const ScrollCamera& camera) const;
    void MoveApart();
    struct Body {
        Ship* Shown;
        Vector2 Place, Push;  // positions as if the ground was seen from straight above
        float Radius;
    };
    std::vector<Body> mBodies;  // a member only so that its memory is kept from frame to frame
};

}  // namespace qd
