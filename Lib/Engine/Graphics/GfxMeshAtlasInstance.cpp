/*
 * Shows the colour and alpha textures of one atlas under two material properties, and holds a
 * counted use of that atlas from construction until disposal.
 */
#include "Lib/Engine/Graphics/GfxMeshAtlasInstance.h"

namespace qd {

GfxMeshAtlasInstance::GfxMeshAtlasInstance(
    GfxViewport& viewport, std::string_view name, Ref<Material> look, Ref<GfxTextureAtlas> atlas)
    : GfxInstanceBase(viewport, name, std::move(look)), mTextureAtlas(std::move(atlas)) {
    mTextureAtlas->AddRef();
}

void GfxMeshAtlasInstance::Dispose() {
    // The check keeps a second `Dispose` from releasing the atlas twice, so it comes before the
    // call of the base class.
    if (!IsDisposed()) mTextureAtlas->Release();
    GfxInstanceBase::Dispose();
}

// While a texture is being loaded again, the old one is still shown.
void GfxMeshAtlasInstance::Update(const GfxFrameInfo&) {
    static const Property MAIN_TEXTURE = "_MainTex", ALPHA_TEXTURE = "_AlphaTex";
    const Ref<Texture> texture = mTextureAtlas->GetTexture();
    if (!texture) return;
    ShowTexture(MAIN_TEXTURE, texture);
    ShowTexture(ALPHA_TEXTURE, mTextureAtlas->GetAlphaTexture());
}

}  // namespace qd
