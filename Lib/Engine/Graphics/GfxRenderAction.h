#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Graphics/GfxLighting.h"
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

class Camera;
class GfxRenderActionDebug;
class RenderTexture;

// One camera's pass: a component on the camera's object, with the layers that it draws, from the back to the front. A
// view gives it its camera, registers it (`Gfx::RegisterRenderAction`), makes its viewports, and takes all that back in
// `Reset`.
class GfxRenderAction : public ZelBehaviour {
    DESCRIBED(GfxRenderAction, ZelBehaviour)
public:
    FIELD(std::string, Name);
    FIELD(bool, PreserveConstantScale) = false;  // a unit of the world stays a pixel of the screen
    DESCRIBED_END

    Camera* GetCamera() const { return mCamera.Get(); }
    void SetCamera(Camera* camera);         // its depth is the pass's order, too
    float Order() const { return mOrder; }  // passes run from the smallest on
    void SetOrder(float value) { mOrder = value; }

    GfxViewport& CreateViewport(const GfxViewport::Setup& setup);  // throws when the name is taken
    void RemoveViewport(GfxViewport& viewport);                    // without disposing it
    const std::vector<Ref<GfxViewport>>& Viewports() const { return mViewports; }
    void ForceViewportRefresh() { mForceViewportRefresh = true; }  // all of them, once
    // Whether anything has changed since the last call, for code that caches the picture of this pass. Sprites report
    // their changes by themselves; for others, call `MarkChanged`.
    bool TakeChange() { return std::exchange(mHasChanged, false); }
    void MarkChanged() { mHasChanged = true; }
    void Reset();  // disposes all that it holds

    GfxLighting Lighting;
    GfxViewFrustum ViewFrustum;  // updated in each frame before the viewports
    // A picture that is drawn under everything else, with `BlitMaterial` if there is one.
    Ref<RenderTexture> BlitRT;
    Ref<Material> BlitMaterial;

    GfxRenderActionDebug& Debug();        // lines and texts for developers
    SceneObject& DebuggingSceneObject();  // the parent of all objects that its batches make
    void Render(float dt);                // called by `Gfx`

protected:
    void OnZelDestroy() override;
private:
    void OnBeforeDraw();
    void OnAfterDraw();

    WeakRef<Camera> mCamera;
    float mOrder = 0;
    std::vector<Ref<GfxViewport>> mViewports;
    bool mForceViewportRefresh = false, mHasChanged = false;
    WeakRef<SceneObject> mDebuggingSceneObject;
    Ref<GfxRenderActionDebug> mDebug;
};

}  // namespace qd
