/*
 * Gives each extra pass over the scene its own camera and render action, on a culling layer that
 * the game's camera no longer draws. UIEffectsPass draws over the finished game picture, while the
 * passes based on TexturePass draw to a temporary texture that is renewed with each update.
 * Postprocess also redirects the game's camera to a picture, which the render action in front then
 * draws with the mask.
 */
#include "Game/Visual/ScenePass.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/InterfaceRoot.h"

namespace qd {

ScenePass::ScenePass(Camera& gameCamera, std::string_view name, int cullingLayer)
    : mGameCamera(&gameCamera), mCullingLayer(cullingLayer) {
    const Ref<SceneObject> object = New<SceneObject>(name, gameCamera.Object().Parent());
    mCamera = &object->Add<Camera>();
    mCamera->SetNearAndFar(-1000, 1000);
    mCamera->SetMirrored(true);
    mCamera->SetLayers({1u << cullingLayer});
    // Without this the game's camera would draw the objects of this layer a second time. Layer 10,
    // for example, is the bit 1024.
    gameCamera.SetLayers({gameCamera.Layers().Bits & ~(1u << cullingLayer)});
    mPass = &object->Add<GfxRenderAction>();
    mPass->Name = name;
    mPass->SetCamera(mCamera.Get());
    Gfx::Inst().RegisterRenderAction(*mPass);
}

// The render action sits on the same object as the camera, so it must be forgotten before that
// object is destroyed.
void ScenePass::Dispose() {
    if (mPass) {  // so that the next scene can have viewports of the same names
        mPass->Reset();
        Gfx::Inst().ForgetRenderAction(*mPass);
    }
    SafeDisposeSceneObject(mCamera);
    Disposable::Dispose();
}

GfxViewport& ScenePass::AddViewport(std::string_view name, int refreshFrequency) {
    return mPass->CreateViewport({.Name = name, .CullingLayer = mCullingLayer, .RefreshFrequency = refreshFrequency});
}

// ---- In front of the game ----

UIEffectsPass::UIEffectsPass(Camera& gameCamera) : ScenePass(gameCamera, "UiFxCamera", 10) {
    // A greater depth is drawn later, and clearing nothing keeps the game's picture below the
    // effects.
    GetCamera().SetDepth(gameCamera.Depth() + 1);
    GetCamera().SetClearing(Clearing::NOTHING);
    GetCamera().SetSize(HEIGHT / 2);
    AddViewport("uifx");
    AddViewport("uifxadd");
}

// Goes through shares of the picture, because the two cameras show areas of different sizes. The
// point is taken to lie at z = 0.
Vector2 UIEffectsPass::FromGame(const Vector2& point, const Camera& gameCamera) {
    return FromViewport(Vector2(gameCamera.WorldToViewport({point, 0})), gameCamera.Aspect());
}

// The length in the game's world that looks as long as one unit of the interface. With a camera
// size of 300 the picture is 600 high, so an interface height of 1200 gives 0.5. Only the first
// root counts, and without one the result is 1.
float UIEffectsPass::InterfaceUnit(const Camera& gameCamera) {
    return InterfaceRoot::All().empty() ? 1 : 2 * gameCamera.Size() / InterfaceRoot::All().front()->ActiveHeight();
}

// ---- Passes that draw to textures ----

void TexturePass::ReleaseRTs() {
    // The exchange clears the member, so that a texture is returned only once, however often this
    // is called.
    if (mTexture) RenderTexture::ReturnTemporary(std::exchange(mTexture, nullptr));
}

// The old texture goes back first, and the camera gets its target anew because the next texture
// may be another one. A side that was divided down to 0 becomes 1.
void TexturePass::NewTexture(int width, int height) {
    ReleaseRTs();
    mTexture = RenderTexture::Temporary(std::max(width, 1), std::max(height, 1));
    GetCamera().SetTarget(mTexture);
}

void TexturePass::Dispose() {
    ReleaseRTs();
    ScenePass::Dispose();
}

// Returns null if the divider is 0 or less, which turns the effect off and also keeps GfxUpdate
// from dividing by zero.
Ref<Postprocess> Postprocess::Create(Camera& gameCamera, GfxRenderAction& inFront) {
    const int divider = GfxQualitySettings::Inst().PostprocessingDivider;
    return divider > 0 ? New<Postprocess>(gameCamera, inFront, divider) : nullptr;
}

Postprocess::Postprocess(Camera& gameCamera, GfxRenderAction& inFront, int divider)
    : TexturePass(gameCamera, "_PostprocessMaskCamera", 24), mDivider(divider),
      mMaterial(Gfx::Inst().GetMaterialTemplate("MaterialTemplates/Postprocessing")->Clone()), mInFront(&inFront),
      mPicture(New<RenderTexture>(1, 1, DepthBuffer::MADE, "RT1-GameRenderTexture")) {
    // The mask is drawn before the game's picture.
    GetCamera().SetDepth(gameCamera.Depth() - 1);
    GetCamera().SetBackground({0, 0, 0, 0});
    AddViewport("postmask", GfxQualitySettings::Inst().ViewportRefreshHigh);
}

// Chooses anew at each call: if a layer of the mask has shown something, the game is drawn to
// mPicture and bent on its way to the screen; otherwise ShowPlain undoes this and saves the extra
// work.
void Postprocess::GfxUpdate() {
    static const Property MASK = "_MaskTex";
    if (!mGameCamera) return;
    const bool isBent = std::ranges::any_of(
        Pass().Viewports(), [](const Ref<GfxViewport>& layer) { return layer->HasShownAnything(); });
    Camera& camera = GetCamera();
    camera.SetEnabled(isBent);
    if (!isBent) return ShowPlain();
    const Camera& seen = *mGameCamera;
    // The mask must see exactly what the game's camera sees, or it would bent the wrong places of
    // the picture.
    camera.Object().SetPosition(seen.Object().Position());
    camera.Object().SetRotation(seen.Object().Rotation());
    camera.SetNearAndFar(seen.Near(), seen.Far());
    camera.SetOrthographic(seen.IsOrthographic());
    camera.SetSize(seen.Size());
    camera.SetFieldOfView(seen.FieldOfView());
    NewTexture(Gfx::RenderWidth() / mDivider, Gfx::RenderHeight() / mDivider);
    // Set at each call, since NewTexture has just replaced the texture. The type needs its
    // namespace here because the method Texture hides its name.
    mMaterial->Set(MASK, Ref<qd::Texture>(Texture()));
    mPicture->Resize(Gfx::RenderWidth(), Gfx::RenderHeight());
    mGameCamera->SetTarget(mPicture);
    if (!mInFront) return;
    mInFront->BlitRT = mPicture;
    mInFront->BlitMaterial = mMaterial;
}

// Lets the game draw straight to the screen again.
void Postprocess::ShowPlain() {
    ReleaseRTs();
    if (mGameCamera) mGameCamera->SetTarget(nullptr);
    if (mInFront) {
        mInFront->BlitRT = nullptr;
        mInFront->BlitMaterial = nullptr;
    }
}

// The game's camera and the render action in front belong to others, so they must let go of the
// picture and the material first.
void Postprocess::Dispose() {
    ShowPlain();
    TexturePass::Dispose();
}

RadarDisplay::RadarDisplay(Camera& gameCamera) : TexturePass(gameCamera, "_RadarCamera", 11) {
    GetCamera().Object().SetPosition(gameCamera.Object().Position());
    GetCamera().Object().SetRotation(gameCamera.Object().Rotation());
    GetCamera().SetNearAndFar(gameCamera.Near(), gameCamera.Far());
    GetCamera().SetBackground({0, 0, 0, 0});
    AddViewport("radarships", GfxQualitySettings::Inst().ViewportRefreshMedium);
}

// Takes half the width and half the height of the area; the height mustn't be 0. The aspect is set
// by hand because the texture is square: {400, 200} gives an aspect of 2, squeezed into equal
// sides.
void RadarDisplay::SetHalf(const Vector2& size) {
    GetCamera().SetAspect(size.x / size.y);
    GetCamera().SetSize(size.y);
}

void RadarDisplay::Update() {
    constexpr int SIDE = 255;
    NewTexture(SIDE, SIDE);
}

VolumeShadow::VolumeShadow(Camera& gameCamera, const Plane& ground)
    : TexturePass(gameCamera, "_VolumeShadowCamera", 22), mGround(ground) {
    AddViewport("volumeshadowadd", 30);
}

// Finds where the four corners of the game's picture meet the ground, and centres the camera on
// the box around these points. If their y runs from -300 to 500, the camera stands at y = 100 with
// a size of 400.
void VolumeShadow::Update() {
    constexpr int DIVIDER = 6;
    constexpr float HEIGHT = -500;
    if (!mGameCamera) return;
    NewTexture(Gfx::RenderWidth() / DIVIDER, Gfx::RenderHeight() / DIVIDER);
    const auto onGround = [&](const Vector2& corner) {
        const Ray ray = mGameCamera->ViewportRay(corner);
        float distance = 0;
        (void)mGround.Hit(ray, distance);  // also finds the point if it lies behind the camera
        return ray.At(distance);
    };
    Vector3 low = onGround({0, 0}), high = low;
    for (const Vector2& corner : {Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
        low = min(low, onGround(corner));
        high = max(high, onGround(corner));
    }
    GetCamera().Object().SetPosition({(Vector2(low) + Vector2(high)) * 0.5f, HEIGHT});
    GetCamera().SetSize((high.y - low.y) / 2);
}

// Leads from the world to texture coordinates. The leftmost matrix is applied last and halves and
// shifts the projected range, so that -1 becomes 0 and 1 stays 1.
Matrix4 VolumeShadow::GetCameraMatrix() const {
    return PlacementMatrix(Vector3(0.5f), Quaternion(1, 0, 0, 0), Vector3(0.5f)) * GetCamera().ProjectionMatrix()
        * GetCamera().ViewMatrix();
}

}  // namespace qd
