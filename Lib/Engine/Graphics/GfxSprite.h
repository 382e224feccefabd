#pragma once
#include "Lib/Engine/Graphics/DisplayParams.h"
#include "Lib/Engine/Graphics/FrameAnimator.h"
#include "Lib/Engine/Graphics/GfxDisplay.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class GfxSpriteAtlasInstance;

// A picture of an atlas, which may be animated. It is drawn until it is disposed. Without a size in its parameters, it
// has the size of the picture.
class GfxSprite : public GfxDisplay {
public:
    // If `viewport` is empty, the one in `params` is used. If the viewport or the picture doesn't exist, an error is
    // logged and nothing is drawn.
    GfxSprite(std::string_view viewport, const Ref<GfxTextureAtlas>& atlas, const DisplayParams& params,
        Mirroring mirrored = Mirroring::NO);
    ~GfxSprite() override;
    void Dispose() override;

    bool IsLoaded() const override;
    void SetSize(const Vector2&) override {}
    Vector2 Size() const override { return mArea.Size() / mScale; }
    // enlarges the picture around its hot spot; ignored if the parameters contain a size
    void SetScale(float scale) override;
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
    // After the last frame, counting continues with the first one. -1 is the last frame.
    void SetFrame(int frame);
    void SetFrameProgress(float progress) override;
    void SetStartingFrame(int frame) override;
    // Null if the picture isn't animated.
    const FrameAnimator* Animator() const { return mAnimator ? &*mAnimator : nullptr; }
    // When the sprite is disposed, the progress of its animation is stored with this key, and the next sprite with this
    // key continues there.
    void SetCacheAnimationTimelineKey(std::string_view key);

protected:
    void UpdateVisualPos() override;

private:
    friend class GfxSpriteAtlasInstance;
    static constexpr Logger log = Log::GetLoggerForClass<GfxSprite>();
    void ShowFrame();
    bool IsAnimated() const { return mAnimator && !mAnimator->Finished && mAnimator->NumFrames > 1; }
    void InitAnimator();
    void Animate(float dt);
    void Changed();

    // Thousands of sprites move in each frame. The fields for this come first, so they are in the same line of the
    // processor's cache.
    Rect mFrameArea;           // the area of the picture relative to its hot spot, including the scale
    Vector2 mFrameOffset{};    // how far the sprite is moved because of the type of its entity
    bool mHasChanged = false;  // whether it has changed since it was last drawn
    bool mHasOtherFrame = true;
    bool mIsFrameBitmap = false;
    bool mHasOwnSize = false;
    uint32_t mPlace = 0;
    WeakRef<GfxSpriteAtlasInstance> mSpriteAtlasInstance;
    const SpriteInfoParams* mFrame = nullptr;  // null if there is no picture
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
