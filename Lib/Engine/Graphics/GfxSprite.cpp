/*
 * Keeps the state of one sprite, such as its area, colour, depth and frame, and tells the batch of
 * its atlas when something changes. The constructor finds the picture and registers the sprite.
 * After that, setters store their values and report through `Changed`, and the batch reads them
 * when it next updates its mesh. A new frame goes through `SetFrame` and `ShowFrame`, which also
 * works out the area again.
 */
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxSpriteAtlasInstance.h"
#include "Platform/Base/Random.h"

namespace qd {

// An entry stays here until a sprite with the same key takes it out in `InitAnimator`.
static std::map<std::string, FrameAnimator, std::less<>> sAnimTimelineCache;

GfxSprite::GfxSprite(
    std::string_view viewport, const Ref<GfxTextureAtlas>& atlas, const DisplayParams& params, Mirroring mirrored)
    : mIsFrameBitmap(params.Type == DisplayParams::DisplayType::FrameBitmap), mAtlas(atlas),
      mParamsDepth(std::clamp(params.BitmapParams.Depth, -1.f, 1.f)), mFrameParams(params.FrameBitmapParams) {
    const Rect& area = params.BitmapParams.Area;
    mHasOwnSize = !mIsFrameBitmap && area.width > 0 && area.height > 0;
    mHotSpot = params.BitmapParams.HotSpot;
    mArea = area;
    SetParentDepth(1);
    if (viewport.empty()) viewport = params.BitmapParams.Viewport;
    GfxViewport* layer = Gfx::Inst().GetViewport(viewport);
    DebugUtils::Assert(layer != nullptr, "Unable to find viewport: ", viewport, ", for atlasId: ", params.Url);
    // The sprite has no batch from here on, so changes aren't reported and `IsLoaded` stays false.
    if (!layer) return;
    // `area` is the part of the picture that is shown. Only sprites in the layer "topoverlay" can show a part.
    const bool isPart = mHasOwnSize && viewport == "topoverlay";
    const Mirroring mirroring = mIsFrameBitmap ? mirrored : Mirroring::NO;
    mAtlasInfo = isPart ? atlas->GetInfo(params.Url, area) : atlas->GetInfo(params.Url, mirroring);
    DebugUtils::Assert(mAtlasInfo != nullptr, "GfxSprite.Init failed to get atlas info for [", params.Url, "]");
    if (!mAtlasInfo) return;
    if (!mHasOwnSize && !mAtlasInfo->Frames.empty()) mHotSpot = {mAtlasInfo->Frames[0].X, mAtlasInfo->Frames[0].Y};
    if (mIsFrameBitmap) InitAnimator();
    ShowFrame();
    mSpriteAtlasInstance = &GfxSpriteAtlasInstance::Of(*layer, atlas);
    mSpriteAtlasInstance->AddSprite(*this);
}

GfxSprite::~GfxSprite() {
    if (mSpriteAtlasInstance) mSpriteAtlasInstance->RemoveSprite(*this);
}

void GfxSprite::Dispose() {
    // The pointer is cleared so that the destructor doesn't remove the sprite a second time.
    if (mSpriteAtlasInstance) std::exchange(mSpriteAtlasInstance, nullptr)->RemoveSprite(*this);
    if (mAnimator && !mTimelineKey.empty() && !mFrameParams.DisableTimelineCaching)
        sAnimTimelineCache.insert_or_assign(mTimelineKey, *mAnimator);
    mAnimator.reset();
    mAtlasInfo = nullptr;
    mFrame = nullptr;
    GfxDisplay::Dispose();
}

bool GfxSprite::IsLoaded() const { return mSpriteAtlasInstance && mAtlas->IsTextureLoaded(); }

void GfxSprite::Changed() {
    // The flag stays set until the batch has read the sprite, so several changes in between put it
    // into the batch's list only once.
    if (!mHasChanged && mSpriteAtlasInstance) mSpriteAtlasInstance->OnSpriteChanged(*this);
}

void GfxSprite::SetColor(Color32 color) {
    if (std::exchange(mColor, color) != color) Changed();
}

void GfxSprite::SetVisible(bool visible) {
    if (std::exchange(mIsVisible, visible) != visible) Changed();
}

void GfxSprite::SetDepth(float depth) {
    if (std::exchange(mDepth, depth) != depth) Changed();
}

// Don't simplify this calculation. With other rounding, sprites that should have the same depth could get different
// ones.
void GfxSprite::SetParentDepth(float depth) {
    // The sprite's own depth is added to that of its parent, and 0.0001 puts it just in front: 1
    // and 0.5 give 1.5001.
    float distance = 0.9f - depth;
    if (mParamsDepth != NO_DEPTH) distance -= mParamsDepth;
    distance -= 0.0001f;
    SetDepth(0.9f - distance);
}

void GfxSprite::ForceRefresh() {
    if (mSpriteAtlasInstance) mSpriteAtlasInstance->ForceRefresh();
}

// ---- Position ----

void GfxSprite::ShowFrame() {
    if (mAtlasInfo && !mAtlasInfo->Frames.empty()) {
        const int number = mAnimator ? std::clamp(mAnimator->CurrentFrame, 0, mAtlasInfo->Count() - 1) : 0;
        mFrame = &mAtlasInfo->Frames[static_cast<size_t>(number)];
        mFrameArea = {mFrame->X * mScale, mFrame->Y * mScale, mFrame->Width * mScale, mFrame->Height * mScale};
        // Tells the batch to copy the texture coordinates again, which it skips for a sprite that
        // has only moved.
        mHasOtherFrame = true;
    }
    UpdateVisualPos();
    Changed();  // `UpdateVisualPos` doesn't notice a new picture of the same size
}

void GfxSprite::UpdateVisualPos() {
    const Rect before = mArea;
    if (mFrame && !mHasOwnSize) {
        // Puts the hot spot at the position, whatever the scale is: with X = 10, a scale of 2 and
        // a position of 100, the left edge is at 80.
        const Vector2 corner = mFrameOffset + mPosition + mIndent - mFrameArea.Min();
        mArea = {corner.x, corner.y, mFrameArea.width, mFrameArea.height};
    } else GfxDisplay::UpdateVisualPos();
    if (mArea != before) Changed();
}

void GfxSprite::SetScale(float scale) {
    // `mScale` must stay above 0, because `Size` divides by it. The order of the tests matters: a
    // rejected value must not be stored.
    if (mHasOwnSize || scale <= 0 || std::exchange(mScale, scale) == scale) return;
    ShowFrame();
}

void GfxSprite::SetParentEntityType(std::string_view type) {
    if (!mIsFrameBitmap) return;
    mFrameOffset = mFrameParams.GetModuleDisplayOffset(type);
    UpdateVisualPos();
}

bool GfxSprite::IsSeenAt(const Vector2& point) const {
    if (!mFrame || !GfxDisplay::IsSeenAt(point)) return false;
    // A point halfway across the sprite is looked up halfway between Umin and Umax of its frame.
    const Vector2 part = (point - mArea.Min()) / mArea.Size();
    return mAtlas->IsSolidAt(mix(Vector2(mFrame->Umin, mFrame->Vmin), Vector2(mFrame->Umax, mFrame->Vmax), part));
}

int GfxSprite::Layer() const { return mSpriteAtlasInstance ? mSpriteAtlasInstance->Layer() : 0; }

// ---- Frames ----

void GfxSprite::InitAnimator() {
    // The entry is taken out, so only one sprite continues this animation. The constructor comes
    // here before a key can be set, which is why `SetCacheAnimationTimelineKey` calls this method
    // again.
    if (const auto waiting = sAnimTimelineCache.find(mTimelineKey); waiting != sAnimTimelineCache.end()) {
        const FrameAnimator animator = sAnimTimelineCache.extract(waiting).mapped();
        mAnimator = animator;
        return SetFrame(animator.CurrentFrame);
    }
    mAnimator.emplace().Init(mFrameParams, mAtlasInfo->Count());
    if (mStartingFrame >= 0) SetFrame(mStartingFrame);
    // Endless animations begin at a random frame, so not all sprites move in the same way.
    else if (mAnimator->Loops < 0)
        SetFrame(static_cast<int>(Random::Shared().Range(0.f, 1.f) * static_cast<float>(mAnimator->NumFrames - 1)));
}

void GfxSprite::SetCacheAnimationTimelineKey(std::string_view key) {
    mTimelineKey = key;
    if (mAnimator && sAnimTimelineCache.contains(key)) InitAnimator();
}

void GfxSprite::OnStoredInCache() {
    SetVisible(false);
    // Without an animator, `ShowFrame` shows frame 0 and the batch no longer animates the sprite,
    // though it stays registered.
    mAnimator.reset();
    ShowFrame();
}

void GfxSprite::OnLoadedFromCache() {
    SetVisible(true);
    if (mIsFrameBitmap && mAtlasInfo && !mAnimator) InitAnimator();
}

void GfxSprite::SetFrame(int frame) {
    if (!mAnimator || mAnimator->NumFrames <= 0) return;
    // Adding `NumFrames` makes negative numbers wrap too: with 8 frames, 9 becomes 1 and -1
    // becomes 7.
    mAnimator->CurrentFrame = (frame % mAnimator->NumFrames + mAnimator->NumFrames) % mAnimator->NumFrames;
    ShowFrame();
    if (mFrame) mHotSpot = {mFrame->HotspotX, mFrame->HotspotY};
}

void GfxSprite::SetFrameProgress(float progress) {
    // With 8 frames, 0.5 gives frame 4, and 1 gives 8, which `SetFrame` wraps to 0.
    if (mAnimator) SetFrame(static_cast<int>(std::nearbyint(static_cast<float>(mAnimator->NumFrames) * progress)));
}

void GfxSprite::SetStartingFrame(int frame) {
    mStartingFrame = frame;
    SetFrame(frame);
}

void GfxSprite::Animate(float dt) {
    // The animator must exist; the batch checks this with `IsAnimated` before it calls this
    // method.
    if (mAnimator->Update(dt)) SetFrame(mAnimator->CurrentFrame);
}

}  // namespace qd
