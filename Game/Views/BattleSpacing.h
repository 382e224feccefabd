#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

class Ship;

// Ships are shown larger than they are, so those that fight close together would lie over each other. This shows each a little beside its place instead,
// and brings it back once there is room. Large ones give way less.
class BattleSpacing {
public:
    void Update(const std::vector<WeakRef<Ship>>& ships, float dt);         // once a frame
private:
    void Part();
    struct Body {
        Ship* Shown;
        Vector2 Place, Push;                            // as if the ground was seen from straight above
        float Radius;
    };
    std::vector<Body> mBodies;                          // kept and refilled
};

}  // namespace qd
