#include "Game/Visual/ModuleFireArcMesh.h"
#include "Lib/Core/Utils/IntersectUtils.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Graphics/QuadWriter.h"
#include <numbers>

namespace qd {

static Ref<Material> GlowingLook() {
    Ref<Material> look = Gfx::Inst().GetMaterialTemplate("MaterialTemplates/ShapeLine")->Clone();
    SetMaterialAlphaBlendMode(*look, AlphaBlend::Add);
    return look;
}

ModuleFireArcMesh::ModuleFireArcMesh(GfxViewport& viewport, Ref<GfxTextureAtlas> atlas)
    : GfxMeshAtlasInstance(viewport, "fire arc", GlowingLook(), std::move(atlas)) {}

void ModuleFireArcMesh::SetAlpha(float value) { Look().Set("_Color", Color(1, 1, 1, std::clamp(value, 0.0f, 1.0f))); }

float ModuleFireArcMesh::OutlineAt(ModuleFootprint footprint, const Vector2& direction, float tileSize) {
    const Vector2 extents(footprint == ModuleFootprint::MODULE_SIZE_1x2 ? tileSize / 2 : tileSize,
        footprint == ModuleFootprint::MODULE_SIZE_2x1 ? tileSize / 2 : tileSize);
    Vector2 parts{0};
    const bool isHit = IntersectUtils::LineRoudedAABBIntersect(
        {0, 0}, direction * (2 * tileSize), {0, 0}, extents, tileSize / 2, &parts);
    return isHit ? parts.y * 2 * tileSize : 0;
}

void ModuleFireArcMesh::Generate(
    const ModuleFireArcParams& params, ModuleFootprint footprint, const Ranges& ranges, const IsoCartXForms& iso) {
    struct Edge {
        float Distance;
        bool IsFromOutline;
    };

    QuadWriter<SpriteVertex> writer(GetMesh());
    const auto add = [&](const ModuleFireArcParams::Item& item, const Edge& inner, const Edge& outer) {
        const GfxTextureAtlasInfo* picture = TextureAtlas().GetInfo(
            std::string_view(item.Url).substr(item.Url.find(':') + 1));
        const SpriteInfoParams frame = picture && picture->Count() ? picture->Frames[0] : SpriteInfoParams();
        const auto cut = [&](int segment, SpriteVertex* corners) {
            const float part = static_cast<float>(segment) / SEGMENTS, angle = 2 * std::numbers::pi_v<float> * part;
            const Vector2 direction(std::cos(angle), std::sin(angle));
            const float outline = OutlineAt(footprint, direction, iso.GlobalTileSize()),
                        u = frame.Umin + (frame.Umax - frame.Umin) * part;
            const auto at = [&](const Edge& edge) {
                return Vector3(
                    iso.serverToIsoCoords(direction * (edge.Distance + (edge.IsFromOutline ? outline : 0))), 1);
            };
            corners[0] = {at(inner), {u, 1 - frame.Vmin}, item.Color};
            corners[1] = {at(outer), {u, 1 - frame.Vmax}, item.Color};
        };
        SpriteVertex last[2], next[2];
        cut(0, last);
        for (int i = 1; i <= SEGMENTS; ++i) {
            cut(i, next);
            SpriteVertex* corners = writer.Add();
            std::ranges::copy(last, corners);
            std::ranges::copy(next, corners + 2);
            std::ranges::copy(next, last);
        }
    };
    add(params.Cap, {ranges.Max - params.Cap.Width, true}, {ranges.Max, true});
    add(params.Fill, {ranges.Min, false}, {ranges.Max, true});
    if (ranges.Min > 0 && ranges.IsMinHard)
        add(params.Cap, {ranges.Min, false}, {ranges.Min + params.Cap.Width, false});
}

}  // namespace qd
