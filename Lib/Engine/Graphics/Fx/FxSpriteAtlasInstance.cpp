#include "Lib/Engine/Graphics/Fx/FxSpriteAtlasInstance.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

static Ref<Material> FxSpriteLook(const GfxViewport& viewport) {
    Ref<Material> look = Gfx::Inst().GetMaterialTemplate("MaterialTemplates/Fx")->Clone();
    SetMaterialAlphaBlendMode(*look, AlphaBlendFromName(viewport.Name()));
    SetMaterialZTest(*look, viewport.FxDepthCompare);
    return look;
}
FxSpriteAtlasInstance& FxSpriteAtlasInstance::Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas) {
    auto& batch = viewport.FindOrMake<FxSpriteAtlasInstance>(GfxBatchKind::FxSprite, atlas->Name(), [&] { return New<FxSpriteAtlasInstance>(viewport, atlas); });
    FxManager::Inst().Show(&batch);
    return batch;
}
FxSpriteAtlasInstance::FxSpriteAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas)
    : GfxInstanceBase(viewport, "FxSprite " + atlas->Name(), FxSpriteLook(viewport)), mTextureAtlas(atlas) {}

void FxSpriteAtlasInstance::Update(const GfxFrame&) {
    static const Property MAIN_TEXTURE = "_MainTex", ALPHA_TEXTURE = "_AlphaTex";
    if (!ShowTexture(MAIN_TEXTURE, mTextureAtlas->GetTexture())) GetMesh().SetVertexCount(0);
    ShowTexture(ALPHA_TEXTURE, mTextureAtlas->GetAlphaTexture());
}

}  // namespace qd
