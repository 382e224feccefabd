#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"

namespace qd {

class FlyingShip;
class GfxRenderAction;

// Groups of ships that fly past between a scene and its planet, one group after another. They are only decoration.
class PassingShips : public Disposable {
public:
    PassingShips(GfxRenderAction& pass, int cullingLayer);
    void Dispose() override;
    void Update(float dt, const Vector2& half);  // `half` is half the size of what the camera shows
private:
    struct Group {
        const char* Engine;
        const char* Hulls[3];  // the leader, and the ships that follow on both sides
        float Scales[3];
        // where the ships start and where they fly to: 0 is the middle of the picture, 1 and -1 are its edges
        Vector2 From, To;
    };
    static const Group GROUPS[];
    void Load();
    std::vector<Ref<FlyingShip>> mShips;
    size_t mGroup = 0;
    float mWay = 0.42f;  // the share of the way that the group has flown; the first group begins in the picture
};

}  // namespace qd
