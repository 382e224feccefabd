#pragma once
#include "Platform/Math/Color.h"
#include "Platform/Math/Vector.h"

namespace qd {

class GfxRenderActionDebug;
class SceneObject;

// Where a ship is damaged: it has some spheres, each hit counts for the nearest, and the more hits one has of all, the
// more of the ship's damage it shows. It never gets better again.
class DamageVolume {
public:
    struct Volume {
        Vector3 Center{0};  // in the ship's space
        float Radius = 0;
        Color32 Color = {};  // as developers see it
        int HitCount = 0;
        float Health = 1;
    };
    explicit DamageVolume(std::vector<Volume> volumes) : mVolumes(std::move(volumes)) {}
    void AddHit(const Vector2& position) { mUnprocessedHits.push_back(position); }
    void Update(const SceneObject& ship, float health);  // from 0 to 1; once a frame
    Vector4 GetHealth4() const;  // the health of three spheres, as ships' materials take it; zeros for any other number
    void DebugRender(GfxRenderActionDebug& debug, const SceneObject& ship) const;
private:
    std::vector<Volume> mVolumes;
    std::vector<Vector2> mUnprocessedHits;
};

}  // namespace qd
