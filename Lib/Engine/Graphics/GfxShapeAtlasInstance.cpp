/*
 * Gathers shapes that can share one material into a batch of a viewport and writes their quads
 * into one mesh. `Of` finds or makes the batch, `AddShape` and `RemoveShape` keep its list, and
 * `SetDirty` asks for the rewrite that the next `Update` does. Quads are written in the order in
 * which the shapes were added.
 */
#include "Lib/Engine/Graphics/GfxShapeAtlasInstance.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

GfxShapeAtlasInstance& GfxShapeAtlasInstance::Of(
    GfxViewport& viewport, const ShapeParams& params, int shapeShareId, const Ref<GfxTextureAtlas>& atlas) {
    // Only the part of the URL before the first colon counts, so "a:b" and "a:c" can share a
    // batch.
    const std::string key = FillPlaceholders("{0}_{1}_{2}_{3}", params.Url.substr(0, params.Url.find(':')),
        EnumName(params.Type), EnumName(params.AlphaBlendMode), shapeShareId);
    return viewport.FindOrMake<GfxShapeAtlasInstance>(
        GfxBatchKind::Shape, key, [&] { return New<GfxShapeAtlasInstance>(viewport, key, params, atlas); });
}

static Ref<Material> MakeLook(const GfxViewport& viewport, const ShapeParams& params) {
    const bool hasOwn = viewport.ShapeLineMat && params.Type == ShapeParams::ShapeType::Line;
    // The batch needs its own clone, otherwise its blend mode and keyword would also change the
    // template.
    Ref<Material> look =
        (hasOwn ? viewport.ShapeLineMat : Gfx::Inst().GetMaterialTemplate("MaterialTemplates/ShapeLine"))->Clone();
    SetMaterialAlphaBlendMode(*look, params.AlphaBlendMode);
    return look;
}

GfxShapeAtlasInstance::GfxShapeAtlasInstance(
    GfxViewport& viewport, std::string_view name, const ShapeParams& params, Ref<GfxTextureAtlas> atlas)
    : GfxInstanceBase(viewport, name, MakeLook(viewport, params)), mTextureAtlas(std::move(atlas)),
      mIsLightning(params.Type == ShapeParams::ShapeType::Lightning) {
    mTextureAtlas->SetCached(true);
    const GfxTextureAtlasInfo* picture = params.Type == ShapeParams::ShapeType::Round
        ? mTextureAtlas->GetInfo(params.Url)
        : nullptr;
    if (!picture || !picture->Count()) return;
    static const Keyword ROUND = "ROUND";
    static const Property STRIP = "_Strip";
    const SpriteInfoParams& area = picture->Frames[0];
    const float texel = 1 / mTextureAtlas->Size().y;
    Look().EnableKeyword(ROUND);
    // The strip runs along the middle of the picture, one texel inside its edges, with V turned
    // round: Vmin 0.25, Vmax 0.5 and a height of 100 give 0.74 and 0.51.
    Look().Set(STRIP, Vector4((area.Umin + area.Umax) / 2, 1 - area.Vmin - texel, 1 - area.Vmax + texel, 0));
}

void GfxShapeAtlasInstance::Dispose() {
    mShapes.clear();
    GfxInstanceBase::Dispose();
}

size_t GfxShapeAtlasInstance::AddShape(GfxShape& shape) {
    mShapes.push_back(&shape);
    SetDirty();
    // Numbers aren't reused after a removal, so a later shape has a larger one.
    return mArrivals++;
}

void GfxShapeAtlasInstance::RemoveShape(const GfxShape& shape) {
    std::erase(mShapes, &shape);
    SetDirty();
}

void GfxShapeAtlasInstance::AssignCustomTexture(
    Property textureName, const Ref<Texture>& texture, Property matrixName, const Matrix4& textureMatrix) {
    Look().Set(textureName, texture);
    Look().Set(matrixName, textureMatrix);
}

void GfxShapeAtlasInstance::Update(const GfxFrameInfo& frame) {
    static const Property MAIN_TEXTURE = "_MainTex", ALPHA_TEXTURE = "_AlphaTex";
    if (mIsLightning) {
        constexpr float CYCLES_A_SECOND = 0.9f;
        mPhase += frame.Dt * CYCLES_A_SECOND;
        // Keeps the phase below 1: 0.95 + 0.09 = 1.04 becomes 0.04.
        mPhase -= std::floor(mPhase);
        SetDirty();
    }
    // The batch stays dirty here, so its shapes are written as soon as the texture can be shown.
    if (!ShowTexture(MAIN_TEXTURE, mTextureAtlas->GetTexture())) return GetMesh().SetVertexCount(0), SetDirty();
    ShowTexture(ALPHA_TEXTURE, mTextureAtlas->GetAlphaTexture());
    if (!std::exchange(mDirty, false)) return;
    ShapeWriter writer(GetMesh());
    for (const GfxShape* shape : mShapes)
        if (shape->Visible()) shape->Write(writer, mPhase);
}

}  // namespace qd
