#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

// All effect sprites in one viewport that use the same atlas. The effects write them anew in each frame.
class FxSpriteAtlasInstance : public GfxInstanceBase {
public:
    static FxSpriteAtlasInstance& Of(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend);
    FxSpriteAtlasInstance(GfxViewport& viewport, const Ref<GfxTextureAtlas>& atlas, AlphaBlend blend);

    void Begin() {
        mWriter.emplace(GetMesh());
        mCountInView = 0;
    }
    void Count(const Vector2& place) { mCountInView += mFrustum.IsPointVisible(place); }
    size_t CountInView() const { return mCountInView; }
    // returns the corners of the next sprite; only between `Begin` and `End`
    SpriteVertex* Add() { return mWriter->Add(); }
    void End() { mWriter.reset(); }
    bool IsWriting() const { return mWriter.has_value(); }

private:
    void Update(const GfxFrameInfo& frame) override;
    const Ref<GfxTextureAtlas> mTextureAtlas;
    const GfxViewFrustum& mFrustum;  // the area that the camera sees
    size_t mCountInView = 0;
    std::optional<SpriteWriter> mWriter;
};

}  // namespace qd
