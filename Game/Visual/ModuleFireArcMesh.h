#pragma once
#include "Game/Data/MapObjectParams.h"
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Engine/Graphics/GfxMeshAtlasInstance.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

enum class ModuleFootprint { MODULE_SIZE_2x2, MODULE_SIZE_2x1, MODULE_SIZE_1x2 };

// The ring that shows how far a building shoots. Its outer edge has the shape of the building's rounded outline. If the
// building has a least range, a round inner edge shows it.
class ModuleFireArcMesh : public GfxMeshAtlasInstance {
public:
    static constexpr int SEGMENTS = 200;
    struct Ranges {  // in the server's units of length
        float Min = 0, Max = 0;
        bool IsMinHard = true;  // draws an edge at the least range, within which nothing is hit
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

    // The distance from a building's middle to its outline in this direction.
    static float OutlineAt(ModuleFootprint footprint, const Vector2& direction, float tileSize);
};

}  // namespace qd
