#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

class ScrollCamera;
class Ship;

// Ships are shown larger than they are, from afar all the more, as long as there is room for them. Those that fight
// close together would lie over each other: each is shown a little beside its place instead, and comes back once there
// is room. Large ones give way less.
class BattleSpacing {
public:
    void Update(const std::vector<WeakRef<Ship>>& ships, const ScrollCamera& camera, float dt);  // once a frame
private:
    void Grow(const ScrollCamera& camera) const;
    void Part();
    struct Body {
        Ship* Shown;
        Vector2 Place, Push;  // measured as if the ground was seen from straight above
        float Radius;
    };
    std::vector<Body> mBodies;  // a member only to keep its memory from frame to frame
};

}  // namespace qd
