#pragma once
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Graphics/Texture.h"
#include "Platform/Math/Color.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class SpotWriter;

// Draws the lights of a base: pools of light around the buildings, their lamps, sparks where something is built, and
// carts on the roads. The pools seldom change, so they are drawn to a small texture once. Main thread.
class BaseGroundLights : public Disposable {
public:
    enum class Activity { AT_REST, WORKS, IS_BUILT, IS_DARK };
    struct Building {
        Vector2 Cell{}, Size{};  // in cells
        Color32 Lamps;
        Activity Does = Activity::AT_REST;
    };
    BaseGroundLights(const IsoCartXForms& iso, SceneObject& scene);
    void Dispose() override;
    void SetBuildings(std::vector<Building> buildings);
    void Update(float dt, const Rect& seen);
private:
    struct Pool {
        Vector2 Middle, Half;  // on the display; `Half` is half the size
        Vector3 Light;
        bool operator==(const Pool&) const = default;
    };
    struct Lamp {
        Vector2 Place;
        Color32 Color;
        float Phase, Speed;  // how the light blinks
    };
    void PlaceLamps();
    void DrawPools(const std::vector<Pool>& pools);
    void DrawLamps(SpotWriter& writer, const Rect& seen) const;
    void DrawSparks(SpotWriter& writer) const;
    void DrawCarts(SpotWriter& writer) const;
    const IsoCartXForms mIso;
    const Ref<SceneObject> mRoot;
    // `mGround` has the pools of light. The others have the small lights below and above the buildings.
    const Ref<Mesh> mGround = New<Mesh>(), mBelow = New<Mesh>(), mAbove = New<Mesh>();
    const Ref<PixelTexture> mPoolLight = New<PixelTexture>(1, 1, PixelFormat::RGB);
    std::vector<Building> mBuildings;
    std::vector<Pool> mPools;
    std::vector<Lamp> mLamps;
    float mTime = 0;
};

}  // namespace qd
