#pragma once
#include "Game/Data/BackgroundParams.h"
#include "Lib/Engine/Graphics/GfxMeshAtlasInstance.h"

namespace qd {

// The stars, clouds and dust of a background. Their places are random, but the same each time the game runs.
class GfxMeshAtlasInstanceBackground : public GfxMeshAtlasInstance {
public:
    GfxMeshAtlasInstanceBackground(GfxViewport& viewport, const BackgroundMeshParams& params,
        const BackgroundViewportParams& entry, Ref<GfxTextureAtlas> atlas);
protected:
    void Update(const GfxFrameInfo& frame) override;
private:
    const int mTextureFrames;   // frames of an animated texture, which lie one above the other
    const float mTextureSpeed;  // how many times a second the whole animation is shown
};

}  // namespace qd
