#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Graphics/GfxLighting.h"
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

class Camera;
class GfxRenderActionDebug;
class RenderTexture;

// The pass of one camera: a component on the camera's object, with the layers that the camera draws, from back to
// front. A view sets the camera, registers the pass (`Gfx::RegisterRenderAction`) and makes its viewports. `Reset`
// reverts all this.
class GfxRenderAction : public ZelBehaviour {
    DESCRIBED(GfxRenderAction, ZelBehaviour)
public:
    FIELD(std::string, Name);
    FIELD(bool, PreserveConstantScale) = false;  // a unit of the world is always one pixel on the screen
    DESCRIBED_END

    Camera* GetCamera() const { return mCamera.Get(); }
    void SetCamera(Camera* camera);         // the depth of the camera becomes the order of the pass
    float Order() const { return mOrder; }  // passes with smaller numbers are drawn first
    void SetOrder(float value) { mOrder = value; }

    GfxViewport& CreateViewport(const GfxViewport::Setup& setup);  // throws when the name is taken
    void RemoveViewport(GfxViewport& viewport);                    // the viewport isn't disposed
    const std::vector<Ref<GfxViewport>>& Viewports() const { return mViewports; }
    void ForceViewportRefresh() { mForceViewportRefresh = true; }  // updates all viewports in the next frame
    // Whether anything has changed since the last call, for code that caches the picture of this pass. Sprites report
    // their changes by themselves; for others, call `MarkChanged`.
    bool TakeChange() { return std::exchange(mHasChanged, false); }
    void MarkChanged() { mHasChanged = true; }
    void Reset();  // disposes everything that belongs to the pass

    GfxLighting Lighting;
    GfxViewFrustum ViewFrustum;  // updated in each frame before the viewports
    // A picture that is drawn behind everything else, with `BlitMaterial` unless this is null.
    Ref<RenderTexture> BlitRT;
    Ref<Material> BlitMaterial;

    GfxRenderActionDebug& Debug();        // lines and texts for developers
    SceneObject& DebuggingSceneObject();  // the parent of all objects that are made for its batches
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
