#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"

namespace qd {

class FlyingShip;
class GfxRenderAction;

// Groups of ships that fly past between a scene and its planet, one after another: across the upper corners of the
// picture. They are only decoration.
class PassingShips : public Disposable {
public:
    PassingShips(GfxRenderAction& pass, int cullingLayer);
    void Dispose() override;
    void Update(float dt, const Vector2& half);  // half the size of what the pass's camera shows
private:
    struct Group {
        const char* Engine;
        const char* Hulls[3];  // the leader, and those that follow on both sides
        float Scales[3];
        Vector2 From, To;  // in parts of `half`; beyond 1 they are out of sight
    };
    static const Group GROUPS[];
    void Load();
    std::vector<Ref<FlyingShip>> mShips;
    size_t mGroup = 0;
    float mWay = 0.42f;  // how far the group has flown: the first one begins in the picture
};

}  // namespace qd
