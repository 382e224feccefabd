#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

class ScrollCamera;
class Ship;

// Chooses the size and position at which ships are drawn. Ships are enlarged as long as there is room, above all when
// the camera is far away. Ships that would cover each other are drawn a little apart.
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
