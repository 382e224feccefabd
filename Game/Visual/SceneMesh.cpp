/*
 * Puts meshes into the named layers of the view, and supplies a mesh of coloured rings and a
 * material for light to fill them with. The functions keep no state of their own: a caller
 * prepares a mesh and a material, and AddSceneMesh joins them in a new object under the parent.
 */
#include "Game/Visual/SceneMesh.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Texture.h"
#include <numbers>

namespace qd {

SceneObject& AddSceneMesh(
    SceneObject& parent, std::string_view layer, const Ref<Material>& look, const Ref<Mesh>& mesh) {
    const Ref<SceneObject> object = New<SceneObject>(layer, &parent);
    auto& renderer = object->Add<MeshRenderer>();
    renderer.SetMaterial(look);
    renderer.SetMesh(mesh);
    Gfx::Inst().GetViewport(layer)->AddEngineMesh(*object, GfxViewport::Whole::NO);
    return *object;
}

void AddColorRings(Mesh& mesh, const Vector2& middle, float radius, Color32 color, std::span<const ColorRing> rings,
    const Rect& seen) {
    constexpr int PARTS = 64;
    SpriteWriter writer(mesh);
    const auto corner = [&](const ColorRing& ring, int part) -> SpriteVertex {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(part) / PARTS;
        Color32 shown = color;
        // A Strength from 0 to 1 keeps the result within a byte: 0.5 with an alpha of 200 gives
        // 100.
        shown.a = static_cast<uint8_t>(std::lround(ring.Strength * static_cast<float>(color.a)));
        return {{middle + Vector2(std::cos(angle), std::sin(angle)) * (radius * ring.Radius), 0}, {0, 0}, shown};
    };
    // Each pair of neighbouring rings makes a band of 64 quads, so fewer than two rings add
    // nothing.
    for (size_t i = 0; i + 1 < rings.size(); ++i)
        for (int part = 0; part < PARTS; ++part) {
            // The corners go in rows, inner edge first and then outer edge, and not around the
            // quad.
            const SpriteVertex quad[4] = {corner(rings[i], part), corner(rings[i], part + 1),
                corner(rings[i + 1], part), corner(rings[i + 1], part + 1)};
            Vector2 low(quad[0].Position), high = low;
            for (const SpriteVertex& point : quad)
                low = min(low, Vector2(point.Position)), high = max(high, Vector2(point.Position));
            // Compares the box around the quad, so a quad near a corner of `seen` may be kept
            // although it lies outside.
            if (all(lessThan(low, seen.Max())) && all(greaterThan(high, seen.Min()))) writer.Add(quad);
        }
}

Ref<Material> MakeLightLook() {
    const Ref<ZelObject> dot = DataManager::Inst().LoadFromResourcesImmediately("GameAssets/FX/Textures/dot.png");
    const Ref<Material> look = New<Material>("TexturedColorSprite");
    look->Set("_MainTex", Ref<Texture>(dynamic_cast<Texture*>(dot.Get())));
    SetMaterialAlphaBlendMode(*look, AlphaBlend::Add);
    return look;
}

}  // namespace qd
