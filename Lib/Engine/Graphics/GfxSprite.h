#pragma once
#include "Lib/Engine/Graphics/DisplayParams.h"
#include "Lib/Engine/Graphics/FrameAnimator.h"
#include "Lib/Engine/Graphics/GfxDisplay.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class GfxSpriteAtlasInstance;

// One picture of an atlas, still or animated. The batch of its atlas and viewport draws it until it is disposed. It is
// as large as its record says, or else as its picture.
class GfxSprite : public GfxDisplay {
public:
    // The viewport must exist and the atlas have the picture, or else an error is logged and nothing drawn. An empty
    // viewport stands for the one in the record.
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
    const FrameAnimator* Animator() const { return mAnimator ? &*mAnimator : nullptr; }  // null for still ones
    // When the sprite is disposed, the state of its animation is kept under this key. The next sprite with the same key
    // continues from there.
    void SetCacheAnimationTimelineKey(std::string_view key);

protected:
    void UpdateVisualPos() override;

private:
    friend class GfxSpriteAtlasInstance;
    static constexpr Logger log = Log::GetLoggerForClass<GfxSprite>();
    void ShowFrame();  // the animation's present frame, or the first one
    bool IsAnimated() const { return mAnimator && !mAnimator->Finished && mAnimator->NumFrames > 1; }
    void InitAnimator();
    void Animate(float dt);
    void Changed();

    // Fields that a move needs come first and together, for the cache: thousands of sprites move in each frame.
    Rect mFrameArea;           // of the frame, around its hot spot, in the sprite's scale
    Vector2 mFrameOffset{};    // see `ModuleDisplayOffset`
    bool mHasChanged = false;  // since it was drawn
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
