#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

// All sprites of effects that a viewport shows of one atlas. In each frame `FxManager` makes the effects write them
// anew.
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
    SpriteVertex* Add() { return mWriter->Add(); }  // the corners of the next sprite; between `Begin` and `End`
    void End() { mWriter.reset(); }
    bool IsWriting() const { return mWriter.has_value(); }

private:
    void Update(const GfxFrame& frame) override;
    const Ref<GfxTextureAtlas> mTextureAtlas;
    const GfxViewFrustum& mFrustum;  // what the camera of its pass sees
    size_t mCountInView = 0;
    std::optional<SpriteWriter> mWriter;
};

}  // namespace qd
