#pragma once
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

// A mesh with pictures of one atlas whose vertices its owner writes, mostly once. Add it to its viewport:
//     viewport.Add(GfxBatchKind::Mesh, "rings", batch);
class GfxMeshAtlasInstance : public GfxInstanceBase {
public:
    // The atlas must have loaded, see `AtlasLoader`.
    GfxMeshAtlasInstance(GfxViewport& viewport, std::string_view name, Ref<Material> look, Ref<GfxTextureAtlas> atlas);
    void Dispose() override;
    GfxTextureAtlas& TextureAtlas() const { return *mTextureAtlas; }

protected:
    void Update(const GfxFrame& frame) override;
private:
    const Ref<GfxTextureAtlas> mTextureAtlas;
};

}  // namespace qd
