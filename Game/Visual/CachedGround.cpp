#include "Game/Visual/CachedGround.h"
#include "Game/Visual/SceneMesh.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/RenderTexture.h"

namespace qd {

static constexpr int CULLING_LAYER = 23;
static constexpr float MARGIN = 128;  // how far the picture reaches beyond each side of the window, in pixels

// All bases share one texture, since making a new one takes too long for a frame.
static const Ref<RenderTexture>& SharedPicture() {
    static const Ref<RenderTexture> picture = New<RenderTexture>(1, 1, DepthBuffer::NONE, "Ground");
    return picture;
}

CachedGround::CachedGround(Camera& gameCamera, std::string_view layer)
    : ScenePass(gameCamera, "GroundCamera", CULLING_LAYER), mPicture(SharedPicture()) {
    Camera& camera = GetCamera();
    // The ground is drawn to its texture before anything is drawn to the screen, as changing between the two within a
    // frame takes longer.
    camera.SetDepth(gameCamera.Depth() - 2);
    camera.SetBackground({0, 0, 0, 0});
    camera.SetTarget(mPicture);
    camera.OnAfterDraw.Add<&CachedGround::ResponseOnDrawn>(this);
    AddViewport("deck");
    AddViewport("decklight");
    const auto look = New<Material>("TexturedColorSprite");
    look->Set("_MainTex", Ref<Texture>(mPicture));
    mShown = &AddSceneMesh(*gameCamera.Object().Parent(), layer, look, mQuad);
    Show(false);
}

void CachedGround::Dispose() {
    if (const Ref<SceneObject> shown = std::exchange(mShown, nullptr)) shown->Destroy();
    ScenePass::Dispose();
}

void CachedGround::Update() {
    if (!mGameCamera) return;
    if (!mGameCamera->Object().IsActiveInHierarchy()) {  // a dialog covers the scene
        mFramesAtRest = 0;
        mDrawn = {};
        return GetCamera().SetEnabled(false);
    }
    const View seen{Vector2(mGameCamera->Object().Position()), mGameCamera->TargetSize(), mGameCamera->Size()};
    const View before = std::exchange(mSeen, seen);
    const bool isStill = IsStill(seen, before), isDrawn = isStill && !IsPictureGood(seen, before);
    if (isDrawn || !isStill) PlaceCamera(seen);
    if (!isStill) mDrawn = {};
    GetCamera().SetEnabled(isDrawn);
    mPicture->SetFilter(IsOnPixels(seen) ? TextureFilter::POINT : TextureFilter::SMOOTH);  // `POINT` takes less time
    Show(isStill);
}

bool CachedGround::IsStill(const View& seen, const View& before) {
    // The ground is drawn to the texture after this many frames without a change. Otherwise ground that changes in each
    // frame would be drawn twice.
    constexpr int FRAMES_UNTIL_CACHED = 3;
    const bool hasGround = Pass().Viewports().front()->HasShownAnything();
    if (Pass().ResetHasChanged() || !hasGround || !seen.IsAsLargeAs(before)) mFramesAtRest = 0;
    else mFramesAtRest = std::min(mFramesAtRest + 1, FRAMES_UNTIL_CACHED);
    return mFramesAtRest == FRAMES_UNTIL_CACHED;
}

// Whether the picture of the ground covers the window and is sharp enough. While the camera moves, the picture may be a
// little blurred.
bool CachedGround::IsPictureGood(const View& seen, const View& before) const {
    if (!seen.IsAsLargeAs(mDrawn) || !mHasPicture || !mPicture->IsCreated()) return false;
    return all(lessThanEqual(abs(PixelsMoved(seen)), Vector2(MARGIN)))
        && (IsOnPixels(seen) || seen.Middle != before.Middle);
}

bool CachedGround::IsOnPixels(const View& seen) const {
    constexpr float TOLERANCE = 0.01f;
    const Vector2 moved = PixelsMoved(seen);
    return all(lessThan(abs(moved - round(moved)), Vector2(TOLERANCE)));
}

void CachedGround::PlaceCamera(const View& seen) {
    const Vector2 pixels = seen.Pixels + 2 * MARGIN, half = pixels * seen.PixelSize() / 2.f;
    mPicture->Resize(static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    GetCamera().Object().SetPosition({seen.Middle, 0});
    GetCamera().SetSize(half.y);
    SpriteWriter(*mQuad).Add(
        {seen.Middle.x - half.x, seen.Middle.y - half.y, 2 * half.x, 2 * half.y}, {0, 1, 1, -1}, {255, 255, 255});
    mDrawn = seen;
    mHasPicture = false;
}

void CachedGround::Show(bool isPicture) {
    constexpr uint32_t GROUND = 1u << CULLING_LAYER;
    const uint32_t others = mGameCamera->Layers().Bits & ~GROUND;
    mGameCamera->SetLayers({isPicture ? others : others | GROUND});
    mShown->SetActive(isPicture);
}

}  // namespace qd
