#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Graphics/GfxLighting.h"
#include "Lib/Engine/Graphics/GfxViewFrustum.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

class Camera;
class GfxRenderActionDebug;
class RenderTexture;

// Draws the picture of one camera. This component is on the camera's object, and contains the viewports (layers) that
// the camera shows, from back to front. A view sets the camera, calls `Gfx::RegisterRenderAction` and creates the
// viewports.
class GfxRenderAction : public ZelBehaviour {
    DESCRIBED(GfxRenderAction, ZelBehaviour)
public:
    FIELD(std::string, Name);
    FIELD(bool, PreserveConstantScale) = false;  // if set, one unit is always one pixel of the screen
    DESCRIBED_END

    Camera* GetCamera() const { return mCamera.Get(); }
    void SetCamera(Camera* camera);         // the camera's depth decides when its picture is drawn
    float Order() const { return mOrder; }  // lower numbers are drawn first
    void SetOrder(float value) { mOrder = value; }

    // Throws if there is already a viewport with this name.
    GfxViewport& CreateViewport(const GfxViewport::Setup& setup);
    void RemoveViewport(GfxViewport& viewport);  // doesn't dispose the viewport
    const std::vector<Ref<GfxViewport>>& Viewports() const { return mViewports; }
    void ForceViewportRefresh() { mForceViewportRefresh = true; }  // updates all viewports in the next frame
    // Whether the camera's picture has changed since the last call. Sprites report their changes themselves. After any
    // other change, call `MarkChanged`.
    bool ResetHasChanged() { return std::exchange(mHasChanged, false); }
    void MarkChanged() { mHasChanged = true; }
    void Reset();  // disposes all viewports, and removes the picture behind them

    GfxLighting Lighting;
    GfxViewFrustum ViewFrustum;  // the visible area, updated once a frame
    // A picture that is drawn behind everything else. `BlitMaterial` may be null.
    Ref<RenderTexture> BlitRT;
    Ref<Material> BlitMaterial;

    GfxRenderActionDebug& Debug();        // for developers: draws lines and texts
    SceneObject& DebuggingSceneObject();  // the parent of all objects in the viewports that have no other parent
    void Render(float dt);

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
