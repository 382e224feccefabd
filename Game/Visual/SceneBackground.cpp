#include "Game/Visual/SceneBackground.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

SceneBackground::SceneBackground(
    std::string_view resourceName, SceneObject& scene, Camera& gameCamera, float scrollSpeed)
    : mScrollSpeed(scrollSpeed), mGameCamera(&gameCamera) {
    const RealtimeParameters<BackgroundParams> params(resourceName);
    if (!params.Data() || params.Data()->Backgrounds.empty()) return;
    mLook = params.Data();
    if (!mLook->EnvironmentMapUrl.empty())
        mMirrored = dynamic_cast<CubeMap*>(
            DataManager::Inst().LoadFromResourcesImmediately(mLook->EnvironmentMapUrl).Get());
    const Ref<SceneObject> object = New<SceneObject>("BackgroundCamera", &scene);
    mCamera = &object->Add<Camera>();
    mCamera->SetNearAndFar(-1000, 1000);
    mCamera->SetMirrored(true);
    mCamera->SetDepth(gameCamera.Depth() - 1);
    constexpr uint32_t OWN_LAYERS = 1u << CULLING_LAYER | 1u << PLANET_LAYER;
    mCamera->SetLayers({OWN_LAYERS});
    gameCamera.SetLayers({gameCamera.Layers().Bits & ~OWN_LAYERS});
    gameCamera.SetClearing(Clearing::DEPTH);
    mPass = &object->Add<GfxRenderAction>();
    mPass->Name = "BackgroundCamera";
    mPass->SetCamera(mCamera.Get());
    Gfx::Inst().RegisterRenderAction(*mPass);
    mList = New<BackgroundList>(params.Data());
    for (const BackgroundViewportParams& entry : params.Data()->Backgrounds[0].BackgroundViewports)
        mList->Add(entry, *mPass, CULLING_LAYER);
    Update();
}

void SceneBackground::ShowPlanet(const HomePlanet::Look& look, Corner corner) {
    if (!mPass) return;
    SafeDispose(mPlanet);
    mCorner = corner;
    const bool isHigh = corner == Corner::UPPER_RIGHT;
    if (isHigh && !mSun) mSun = New<SceneSun>(*mPass, CULLING_LAYER, "lensflares/star", DepthCompare::LessOrEqual);
    mPlanet = New<HomePlanet>(look, *mPass, PLANET_LAYER);
    // `DepthCompare::Always` draws the light of the rising sun over the edge of the planet
    if (corner == Corner::NONE && !mSun)
        mSun = New<SceneSun>(*mPass, CULLING_LAYER, "lensflares/dawn", DepthCompare::Always);
    if (isHigh && !mShips) mShips = New<PassingShips>(*mPass, CULLING_LAYER);
    Update();
}

void SceneBackground::PlacePlanet(const Vector2& middle, float radius, float roll) {
    mPlace = {middle, radius};
    if (mPlanet) mPlanet->SetRoll(roll);
}

void SceneBackground::Dispose() {
    SafeDispose(mShips);
    SafeDispose(mPlanet);
    SafeDispose(mSun);
    SafeDispose(mList);
    if (mPass) {  // so that the next scene can have layers of the same names
        mPass->Reset();
        Gfx::Inst().ForgetRenderAction(*mPass);
    }
    SafeDisposeSceneObject(mCamera);
    Disposable::Dispose();
}

void SceneBackground::SetCover(const std::array<Vector2, 4>& corners) {
    if (!mPass) return;
    mCoverCorners = corners;
    if (mCover) return;
    const auto object = New<SceneObject>("Cover", &mPass->DebuggingSceneObject());
    object->SetLayer(CULLING_LAYER);
    const auto look = New<Material>("VertexColor");
    look->Set("_ZWrite", 1.0f);
    // The cover hides the part of the sky that lies behind the game's own picture. It is drawn first, so that this part
    // of the sky isn't drawn at all.
    look->SetQueue(-1);
    mCover = &object->Add<MeshRenderer>();
    mCover->SetMesh(New<Mesh>());
    mCover->SetMaterial(look);
}

void SceneBackground::PlaceCover() {
    constexpr float NEAREST = -990;
    if (!mCover) return;
    SpriteVertex corners[4];
    for (size_t i = 0; i < 4; ++i) {
        const Vector3 seen = mGameCamera->WorldToViewport({mCoverCorners[i], 0});
        corners[i < 2 ? i : 5 - i] = {{Vector2(mCamera->ViewportToWorld(seen)), NEAREST}, {}, {0, 0, 0}};
    }
    SpriteWriter(*mCover->GetMesh()).Add(corners);
}

// Draws the sky to the same picture as the game, or first to a smaller one, which takes less time.
void SceneBackground::ChooseTarget() {
    const float share = GfxQualitySettings::Inst().BackdropSizeMultiplier;
    if (share >= 0.99f) return mCamera->SetTarget(mGameCamera->Target());
    const Vector2 size = mGameCamera->TargetSize() * share;
    if (!mBackdrop) {
        mBackdrop = New<RenderTexture>(
            static_cast<int>(size.x), static_cast<int>(size.y), DepthBuffer::MADE, "Backdrop");
        mGameCamera->OnBeforeDraw.Add<&SceneBackground::ShowBackdrop>(this);
    }
    mBackdrop->Resize(static_cast<int>(size.x), static_cast<int>(size.y));
    mCamera->SetTarget(mBackdrop);
}

void SceneBackground::PutPlanet(const Vector2& half, const Vector2& nearer) {
    constexpr float NEAREST = -1000, FARTHEST = 1000;
    if (mCorner != Corner::NONE)
        return mPlanet->SetPosition(
            (mCorner == Corner::UPPER_RIGHT ? Vector2(half.x - 40, 80 - half.y) : Vector2(half.x - 40, half.y - 30))
            + nearer);
    const float radius = mPlace.Radius * half.y * 2;
    mCamera->SetNearAndFar(NEAREST - radius, FARTHEST);  // keeps the near side of a large planet from being cut off
    mPlanet->SetRadius(radius);
    mPlanet->SetPosition(Vector2(mCamera->ViewportToWorld({mPlace.Middle, 0})));
}

// If the planet isn't shown in a corner, the sun rises behind its edge.
Vector2 SceneBackground::PlaceOfSun(const Vector2& half, const Vector2& nearer) const {
    constexpr float ASIDE = -0.48f;
    if (mCorner != Corner::NONE) return half * Vector2(ASIDE, -0.74f) + nearer / 2.f;
    const float radius = mPlace.Radius * half.y * 2, x = half.x * ASIDE;
    return Vector2(mCamera->ViewportToWorld({mPlace.Middle, 0}))
        + Vector2(x, std::sqrt(std::max(radius * radius - x * x, 0.f)));
}

// Moves the sky a little with the game's camera, and enlarges it a little when the player zooms in. The sky measures
// 1600 x 1000 units, and its edges must stay outside of the window.
void SceneBackground::Update() {
    if (!mGameCamera || !mCamera) return;
    ChooseTarget();
    if (mList) mList->SetSimple(GfxQualitySettings::Inst().GetDetail() != GfxQualitySettings::Detail::FULL);
    constexpr float MOST_ASIDE = 50, HALF_HEIGHT = 400, HALF_WIDTH = 740, ZOOM_SHARE = 0.04f;
    const Vector2 place = Vector2(mGameCamera->Object().Position()) * mScrollSpeed;
    mCamera->Object().SetPosition({clamp(place, -MOST_ASIDE, MOST_ASIDE), 0});
    const float zoomed = HALF_HEIGHT * (1 - ZOOM_SHARE * std::clamp(2 - mGameCamera->Size() / HALF_HEIGHT, 0.0f, 2.0f));
    mCamera->SetSize(std::min(zoomed, HALF_WIDTH / mCamera->Aspect()));

    PlaceCover();

    const Vector2 half = Vector2(mCamera->Aspect(), 1) * mCamera->Size(),
                  nearer = clamp(place, -MOST_ASIDE, MOST_ASIDE) * -0.6f;
    const float dt = TimeManager::GetDt();
    if (mPlanet) {
        PutPlanet(half, nearer);
        mPlanet->Update(dt);
    }
    if (mSun) mSun->Update(dt, PlaceOfSun(half, nearer), *mCamera, *mGameCamera);
    if (mShips) mShips->Update(dt, half);
}

}  // namespace qd
