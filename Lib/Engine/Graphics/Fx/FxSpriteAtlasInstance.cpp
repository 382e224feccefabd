/*
 * Gathers effect sprites into one mesh for each viewport, atlas and blend mode, so that they can
 * be drawn together. `Of` finds or creates such a batch and reports it to the `FxManager` on each
 * call, also if it existed before. `Update` then only connects the textures.
 */
#include "Lib/Engine/Graphics/Fx/FxSpriteAtlasInstance.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

// Works on a clone, so that the blend mode and depth test of one batch don't change the shared
// template.
static Ref<Material> FxSpriteLook(const GfxViewport& viewport, AlphaBlend blend) {
    Ref<Material> look = Gfx::Inst().GetMaterialTemplate("MaterialTemplates/Fx")->Clone();
    SetMaterialAlphaBlendMode(*look, blend);
    SetMaterialZTest(*look, viewport.FxDepthCompare);
    return look;
}

FxSpriteAtlasInstance& FxSpriteAtlasInstance::Of(
    GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend) {
    auto& batch = viewport.FindOrMake<FxSpriteAtlasInstance>(GfxBatchKind::FxSprite, BatchKeyOf(atlas->Name(), blend),
        [&] { return New<FxSpriteAtlasInstance>(viewport, atlas, blend); });
    FxManager::Inst().Show(&batch);
    return batch;
}

FxSpriteAtlasInstance::FxSpriteAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend)
    : GfxInstanceBase(viewport, "FxSprite " + BatchKeyOf(atlas->Name(), blend), FxSpriteLook(viewport, blend)),
      mTextureAtlas(atlas), mFrustum(viewport.RenderAction().ViewFrustum) {}

void FxSpriteAtlasInstance::Update(const GfxFrameInfo&) {
    static const Property MAIN_TEXTURE = "_MainTex", ALPHA_TEXTURE = "_AlphaTex";
    // Without the main texture, the mesh is emptied, so no sprites appear without their picture.
    if (!ShowTexture(MAIN_TEXTURE, mTextureAtlas->GetTexture())) GetMesh().SetVertexCount(0);
    ShowTexture(ALPHA_TEXTURE, mTextureAtlas->GetAlphaTexture());
}

}  // namespace qd
