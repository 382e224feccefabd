#pragma once
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

// A mesh with pictures of one atlas. Its owner writes the vertices, usually only once. Add it to a viewport:
//     viewport.Add(GfxBatchKind::Mesh, "rings", batch);
class GfxMeshAtlasInstance : public GfxInstanceBase {
public:
    // Load the atlas first, with `AtlasLoader`.
    GfxMeshAtlasInstance(GfxViewport& viewport, std::string_view name, Ref<Material> look, Ref<GfxTextureAtlas> atlas);
    void Dispose() override;
    GfxTextureAtlas& TextureAtlas() const { return *mTextureAtlas; }

protected:
    void Update(const GfxFrameInfo& frame) override;
private:
    const Ref<GfxTextureAtlas> mTextureAtlas;
};

}  // namespace qd
