#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class FlyingShip;
class GfxRenderAction;

// Groups of ships that fly past between a scene and its planet, one after another: across the upper corners of the picture. They
// show life and nothing else.
class PassingShips : public Disposable {
public:
    PassingShips(GfxRenderAction& pass, int cullingLayer);
    void Dispose() override;
    void Update(float dt, const Vector2& half);         // of what the pass's camera shows
private:
    struct Group {
        const char* Engine;
        const char* Hulls[3];                           // the leader, and those that follow on both sides
        float Scales[3];
        Vector2 From, To;                               // parts of that half; beyond 1 nobody sees them
    };
    static const Group GROUPS[];
    void Load();
    void Keep(Ref<ZelObject> surface) { mSurfaces.push_back(std::move(surface)); }
    Ref<SceneObject> mScene;
    std::vector<Ref<FlyingShip>> mShips;
    std::vector<Ref<ZelObject>> mSurfaces;              // 11 MB a faction, which would be read anew with each group and each dialog
    size_t mGroup = 0;
    float mWay = 0.42f;                                 // the first are there from the start
};

}  // namespace qd
