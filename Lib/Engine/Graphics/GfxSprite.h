#pragma once
#include "Lib/Engine/Graphics/DisplayParams.h"
#include "Lib/Engine/Graphics/FrameAnimator.h"
#include "Lib/Engine/Graphics/GfxDisplay.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class GfxSpriteAtlasInstance;

// One picture of an atlas, still or animated. It is drawn until it is disposed, by the batch of its atlas and viewport.
// Its size is that of its record, or if the record has none, that of the picture.
class GfxSprite : public GfxDisplay {
public:
    // The viewport must exist, and the atlas must have the picture. Otherwise an error is logged, and nothing is drawn.
    // If `viewport` is empty, the record's viewport is used.
    GfxSprite(std::string_view viewport, const Ref<GfxTextureAtlas>& atlas, const DisplayParams& params,
        Mirroring mirrored = Mirroring::NO);
    ~GfxSprite() override;
    void Dispose() override;

    bool IsLoaded() const override;
    void SetSize(const Vector2&) override {}
    Vector2 Size() const override { return mArea.Size() / mScale; }
    void SetScale(float scale) override;  // around its hot spot; ignored if its record has a size
    bool IsSeenAt(const Vector2& point) const override;
    int Layer() const override;
    void SetColor(Color32 color) override;
    void SetVisible(bool visible) override;
    float Depth() const override { return mDepth; }
    void SetDepth(float depth) override;
    void SetParentDepth(float depth) override;
    void ForceRefresh() override;
    void SetParentEntityType(std::string_view type) override;
    void OnStoredInCache() override;
    void OnLoadedFromCache() override;

    // ---- Frames ----
    void SetFrame(int frame);  // continues with the first frame after the last one, and the other way round
    void SetFrameProgress(float progress) override;
    void SetStartingFrame(int frame) override;
    const FrameAnimator* Animator() const { return mAnimator ? &*mAnimator : nullptr; }  // null for still pictures
    // When the sprite is disposed, the state of its animation is kept under this key. The next sprite with the same key
    // continues from there.
    void SetCacheAnimationTimelineKey(std::string_view key);

protected:
    void UpdateVisualPos() override;

private:
    friend class GfxSpriteAtlasInstance;
    static constexpr Logger log = Log::GetLoggerForClass<GfxSprite>();
    void ShowFrame();  // shows the present frame of the animation, or the first frame
    bool IsAnimated() const { return mAnimator && !mAnimator->Finished && mAnimator->NumFrames > 1; }
    void InitAnimator();
    void Animate(float dt);
    void Changed();

    // The fields that are needed to move a sprite come first, so that they share a line of the processor's cache:
    // thousands of sprites move in each frame.
    Rect mFrameArea;           // the area of the frame around its hot spot, with the sprite's scale
    Vector2 mFrameOffset{};    // see `ModuleDisplayOffset`
    bool mHasChanged = false;  // whether it has changed since it was drawn last
    bool mHasOtherFrame = true;
    bool mIsFrameBitmap = false;
    bool mHasOwnSize = false;
    uint32_t mPlace = 0;  // its index in the batch
    WeakRef<GfxSpriteAtlasInstance> mSpriteAtlasInstance;
    const SpriteInfoParams* mFrame = nullptr;  // null without frames
    float mDepth = 0, mScale = 1;
    const GfxTextureAtlasInfo* mAtlasInfo = nullptr;
    std::optional<FrameAnimator> mAnimator;
    Ref<GfxTextureAtlas> mAtlas;
    float mParamsDepth;
    FrameBitmapParams mFrameParams;
    int mStartingFrame = -1;
    std::string mTimelineKey;
};

}  // namespace qd
