/*
 * Fills one mesh with randomly placed quads when the background is made, and afterwards only
 * shifts the texture if it is animated. The constructor passes each layer to a `Scatterer`, which
 * spreads the quads evenly or by a distribution picture and writes their corners. One random
 * generator serves all layers in turn, so a change to one layer can also move the quads of those
 * after it.
 */
#include "Game/Visual/GfxMeshAtlasInstanceBackground.h"
#include "Lib/Core/Data/ImageProcessing.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/QuadWriter.h"
#include <numbers>

namespace qd {
namespace {

// Writes the quads of one layer after another into the mesh. `Scatter` sets `mLayer` and
// `mFrames`, which the other methods rely on. The parameters, the atlas and the mesh must outlive
// this object.
class Scatterer {
public:
    Scatterer(const BackgroundMeshParams& params, int textureFrames, GfxTextureAtlas& atlas, Mesh& mesh)
        : mParams(params), mTextureFrames(textureFrames), mAtlas(atlas), mWriter(mesh) {}

    void Scatter(const LayerParams& layer) {
        // Without elements, `AddQuad` would have nothing to choose from.
        if (layer.Elements.empty() || layer.Count < 1) return;
        mLayer = &layer;
        mFrames.clear();
        for (const ElementParams& element : layer.Elements) {
            // The atlas knows a picture by the part of its URL after the first colon. Without a
            // colon, `find` returns `npos`, and adding 1 wraps to 0, which keeps the whole URL.
            const GfxTextureAtlasInfo* picture = element.Url.empty()
                ? nullptr
                : mAtlas.GetInfo(element.Url.substr(element.Url.find(':') + 1));
            // An element without a picture still gets an entry, so that `mFrames` and `Elements`
            // share their indices.
            mFrames.push_back(picture && picture->Count() ? &picture->Frames[0] : nullptr);
        }
        const Vector2 offset(layer.XOffset == -1 ? 0 : layer.XOffset, layer.YOffset == -1 ? 0 : layer.YOffset);
        if (layer.DistributionMap.empty()) Fill(offset, mParams.BackgroundSize, layer.Count);
        else ScatterOver(offset);
    }

private:
    // Scatters quads over the layer. They are placed by the picture `DistributionMap`: there are more of them where it
    // is less transparent.
    void ScatterOver(const Vector2& offset) {
        Image map;
        if (!ImageProcessing::ReadBuiltInImage(mLayer->DistributionMap, map)) return;
        // `all` is the sum of the alpha values, and `due` carries the fraction of a quad from cell
        // to cell. A map without any alpha places nothing, as each cell is skipped before the
        // division.
        double all = 0, due = 0;
        for (int y = 0; y < map.Height; ++y)
            for (int x = 0; x < map.Width; ++x) all += map.At(x, y)[3];
        const Vector2 cell = mParams.BackgroundSize / Vector2(map.Width, map.Height);
        for (int row = 0; row < map.Height; ++row)
            for (int column = 0; column < map.Width; ++column) {
                const uint8_t weight = map.At(column, map.Height - 1 - row)[3];
                if (weight == 0) continue;
                due += weight / all * mLayer->Count;
                // Four equal cells and a count of 10 make 2.5 quads each, which become 2, 3, 2 and
                // 3. The small addition keeps a sum just below a whole number from losing a quad.
                const int count = static_cast<int>(due + 1e-6);
                due -= count;
                const Vector2 place(static_cast<float>(column) + 0.5f, static_cast<float>(map.Height - row) - 0.5f);
                // Picture row y lies y + 0.5 cells above the lower edge. Half the size is taken
                // off, so that the map's middle is at `offset`.
                Fill(offset + cell * place - mParams.BackgroundSize * 0.5f, cell, count);
            }
    }

    void Fill(const Vector2& center, const Vector2& size, int count) {
        for (int i = 0; i < count; ++i) AddQuad(center, size);
    }

    void AddQuad(const Vector2& center, const Vector2& size) {
        const float depth = mLayer->ZMax + (mLayer->ZMin - mLayer->ZMax) * mRandom.Unit(), z = DEPTH_UNIT * depth;
        // A negative `MaxRadius` stands for half the width of the area.
        const float nearest = std::max(mLayer->MinRadius, 0.0f),
                    farthest = mLayer->MaxRadius >= 0 ? mLayer->MaxRadius : size.x / 2;
        // Quads at the smallest z are spread by `DistanceMultiplier` and those at the far end of
        // the range by 1. A multiplier of 3 gives 2 halfway.
        const float spread = !mLayer->DistanceSpread
            ? 1
            : glm::mix(mParams.DistanceMultiplier, 1.0f,
                  std::clamp(
                      (z - BackgroundMeshParams::TOTAL_Z_MIN) / BackgroundMeshParams::TOTAL_Z_DISTANCE, 0.0f, 1.0f));
        // The 0.01 avoids a vector of length zero, which has no direction. The signs are chosen in
        // `aside`.
        const Vector2 direction = Normalized(Vector2(mRandom.Unit(), mRandom.Unit()) + 0.01f);
        const auto aside = [&] {
            // Drawn in a statement of its own, since C++ wouldn't fix the order of two draws
            // within the product below.
            const float way = mRandom.Unit();
            return (mRandom.Unit() < 0.5f ? -spread : spread) * glm::mix(nearest, farthest, way);
        };
        const float right = aside(), up = aside();
        const auto chosen = static_cast<size_t>(mRandom.Range(0, static_cast<int>(mFrames.size()) - 1));
        const SpriteInfoParams* frame = mFrames[chosen];
        // A gap uses up one of the layer's quads, so elements without a picture make the layer
        // thinner.
        if (!frame) return;

        const ElementParams& element = mLayer->Elements[chosen];
        const Vector2 half = (element.ScaleToBackgroundSize ? size : Vector2(element.Width, element.Height)) * 0.5f
            * element.UVScaleFactor;
        const float angle = mLayer->Rotate ? 2 * std::numbers::pi_v<float> * mRandom.Unit() : 0;
        const Vector2 x = Vector2(std::cos(angle), std::sin(angle)) * half.x,
                      y = Vector2(-std::sin(angle), std::cos(angle)) * half.y;
        const Vector2 place = center + Vector2(right, up) * direction;

        const float uLeft = frame->Umin * element.UVScaleFactor.x, uRight = frame->Umax * element.UVScaleFactor.y;
        float vTop = (1 - frame->Vmax) * element.UVScaleFactor.y, vBottom = (1 - frame->Vmin) * element.UVScaleFactor.x;
        if (mTextureFrames >= 2) {
            // With 4 frames and a `vBottom` of 1, frame 2 covers 0.5 to 0.75. Each quad starts at
            // a random frame, so they don't all change in step.
            const float step = vBottom / static_cast<float>(mTextureFrames);
            vTop = step * static_cast<float>(mRandom.Range(0, mTextureFrames - 1));
            vBottom = vTop + step;
        }
        const Color32 color = ColorAt(depth);
        SpriteVertex* corners = mWriter.Add();
        corners[0] = {{place - x - y, z}, {uLeft, vBottom}, color};
        corners[1] = {{place + x - y, z}, {uRight, vBottom}, color};
        corners[2] = {{place - x + y, z}, {uLeft, vTop}, color};
        corners[3] = {{place + x + y, z}, {uRight, vTop}, color};
    }

    Color32 ColorAt(float depth) const {
        const float fog = mLayer->FogZMax - mLayer->FogZMin;
        // A fog range of almost zero means no fog, and would make the division below fail.
        if (std::abs(fog) <= 0.0001f) return mParams.Color;
        // Full fog is at `FogZMax`. With a range from 2 to 6, a depth of 5 leaves a quarter of the
        // mesh's own colour.
        return Mix(mLayer->FogColor, mParams.Color, std::clamp((mLayer->FogZMax - depth) / fog, 0.0f, 1.0f));
    }

    static constexpr float DEPTH_UNIT = 60000;
    const BackgroundMeshParams& mParams;
    const int mTextureFrames;
    GfxTextureAtlas& mAtlas;
    QuadWriter<SpriteVertex> mWriter;
    // The fixed seed repeats the same places in every run. Adding, removing or moving a draw
    // changes all quads after it.
    Random mRandom{7337};
    const LayerParams* mLayer = nullptr;
    std::vector<const SpriteInfoParams*> mFrames;  // the pictures of the layer's elements; null for a gap
};

Ref<Material> MakeLook(const BackgroundMeshParams& params) {
    // A copy, so that the blend mode of this background doesn't change the shared template.
    Ref<Material> look = Gfx::Inst().GetMaterialTemplate("MaterialTemplates/Background")->Clone();
    SetMaterialAlphaBlendMode(*look, params.AlphaBlendMode);
    look->Set("_ZTest", 4.0f);  // "less or equal": objects that have written a smaller depth hide it
    return look;
}

}  // namespace

GfxMeshAtlasInstanceBackground::GfxMeshAtlasInstanceBackground(GfxViewport& viewport,
    const BackgroundMeshParams& params, const BackgroundViewportParams& entry, Ref<GfxTextureAtlas> atlas)
    : GfxMeshAtlasInstance(viewport, params.MeshName, MakeLook(params), std::move(atlas)),
      mTextureFrames(entry.AnimatedTextureCount), mTextureSpeed(entry.AnimatedTextureSpeed) {
    // The atlas comes from the base class, because the parameter `atlas` has already been moved
    // from.
    Scatterer scatterer(params, mTextureFrames, TextureAtlas(), GetMesh());
    for (const LayerParams& layer : params.Layers) scatterer.Scatter(layer);
}

void GfxMeshAtlasInstanceBackground::Update(const GfxFrameInfo& frame) {
    static const Property MAIN_TEXTURE = "_MainTex";
    GfxMeshAtlasInstance::Update(frame);
    if (mTextureFrames < 2) return;
    const double turns = TimeManager::GetGameTimeSeconds() * static_cast<double>(mTextureSpeed);
    // At 0.5 turns a second, 3 seconds make 1.5 turns; the fraction 0.5 of 4 frames is frame 2, an
    // offset of 0.5.
    const int shown = static_cast<int>((turns - std::floor(turns)) * mTextureFrames);
    Look().SetTextureOffset(MAIN_TEXTURE, {0, static_cast<float>(shown) / static_cast<float>(mTextureFrames)});
}

}  // namespace qd
