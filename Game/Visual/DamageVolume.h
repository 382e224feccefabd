#pragma once
#include "Platform/Math/Color.h"
#include "Platform/Math/Vector.h"

namespace qd {

class GfxRenderActionDebug;
class SceneObject;

// Finds out which parts of a ship look damaged. Each part is a sphere, and a hit counts for the nearest one. The more
// hits a part has, the more damaged it looks. Its health never rises again.
class DamageVolume {
public:
    struct Volume {
        Vector3 Center{0};  // relative to the ship
        float Radius = 0;
        Color32 Color = {};  // in the debug display
        int HitCount = 0;
        float Health = 1;
    };
    explicit DamageVolume(std::vector<Volume> volumes) : mVolumes(std::move(volumes)) {}
    void AddHit(const Vector2& position) { mUnprocessedHits.push_back(position); }
    void Update(const SceneObject& ship, float health);  // once a frame; `health` goes from 0 to 1
    // For the material of a ship with three parts: the health of each part. Zeros for other ships.
    Vector4 GetHealth4() const;
    void DebugRender(GfxRenderActionDebug& debug, const SceneObject& ship) const;
private:
    std::vector<Volume> mVolumes;
    std::vector<Vector2> mUnprocessedHits;
};

}  // namespace qd
