#pragma once
#include "Game/Data/MapObjectParams.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Engine/Graphics/GfxMeshAtlasInstance.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

enum class ModuleFootprint { MODULE_SIZE_2x2, MODULE_SIZE_2x1, MODULE_SIZE_1x2 };

// How far a building shoots: a ring around its rounded outline, with an edge outside and one where it can't shoot
// nearer.
class ModuleFireArcMesh : public GfxMeshAtlasInstance {
public:
    static constexpr int SEGMENTS = 200;
    struct Ranges {  // server units
        float Min = 0, Max = 0;
        bool IsMinHard = true;  // nothing nearer is hit: drawn with an edge of its own
        void Add(float min, float max) {
            if (max <= 0) return;
            Min = Max > 0 ? std::min(Min, min) : min;
            Max = std::max(Max, max);
        }
        bool operator==(const Ranges&) const = default;
    };
    ModuleFireArcMesh(GfxViewport& viewport, Ref<GfxTextureAtlas> atlas);
    void Generate(
        const ModuleFireArcParams& params, ModuleFootprint footprint, const Ranges& ranges, const IsoCartXForms& iso);
    void SetAlpha(float value);
    void SetPosition(const Vector2& middle) { Primitive().GetSceneObject()->SetPosition({middle, 0}); }

    // From the middle of a building to its outline.
    static float OutlineAt(ModuleFootprint footprint, const Vector2& direction, float tileSize);
};

}  // namespace qd
