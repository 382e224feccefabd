/*
 * Draws the viewports of one camera, and hooks into the camera's events to draw a background
 * picture before it and debug graphics after it. `Render` first updates the scale and the visible
 * area, then passes each viewport its own range of orders, from back to front. `Reset` empties the
 * component, and destruction also removes it from `Gfx`.
 */
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(GfxRenderAction)

void GfxRenderAction::SetCamera(Camera* camera) {
    // The old handlers are removed first, so that setting the same camera again doesn't register
    // them twice.
    if (mCamera) {
        mCamera->OnBeforeDraw.RemoveAll(this);
        mCamera->OnAfterDraw.RemoveAll(this);
    }
    mCamera = camera;
    if (!camera) return;
    mOrder = camera->Depth();
    camera->OnBeforeDraw.Add<&GfxRenderAction::OnBeforeDraw>(this);
    camera->OnAfterDraw.Add<&GfxRenderAction::OnAfterDraw>(this);
}

// ---- Viewports ----

GfxViewport& GfxRenderAction::CreateViewport(const GfxViewport::Setup& setup) {
    auto viewport = New<GfxViewport>(*this, setup);
    Gfx::Inst().RegisterViewport(*viewport);
    mViewports.insert(setup.IsInFront ? mViewports.end() : mViewports.begin(), viewport);
    return *viewport;
}

void GfxRenderAction::RemoveViewport(GfxViewport& viewport) {
    Gfx::Inst().DeRegisterViewport(viewport);
    std::erase(mViewports, Ref(&viewport));
}

void GfxRenderAction::Reset() {
    BlitRT = nullptr;
    BlitMaterial = nullptr;
    // The list is emptied before the viewports are disposed, so a call that changes `mViewports`
    // meanwhile can't disturb the loop.
    for (const Ref<GfxViewport>& viewport : std::exchange(mViewports, {})) {
        Gfx::Inst().DeRegisterViewport(*viewport);
        viewport->Dispose();
    }
    SafeDispose(mDebuggingSceneObject);
}

void GfxRenderAction::OnZelDestroy() {
    Reset();
    Gfx::Inst().ForgetRenderAction(*this);
    SafeDispose(mDebug);
    ZelBehaviour::OnZelDestroy();
}

SceneObject& GfxRenderAction::DebuggingSceneObject() {
    if (!mDebuggingSceneObject) mDebuggingSceneObject = New<SceneObject>(Name, &Gfx::Inst().RenderActionsObject());
    return *mDebuggingSceneObject;
}

// ---- Drawing a frame ----

void GfxRenderAction::Render(float dt) {
    if (mCamera) {
        // With a target 1080 pixels high, the size becomes 540, half the visible height. The
        // frustum is updated afterwards because it depends on it.
        if (PreserveConstantScale) mCamera->SetSize(mCamera->TargetSize().y / 2);
        ViewFrustum.Update(*mCamera);
    }
    const bool isForced = std::exchange(mForceViewportRefresh, false);
    for (size_t i = 0; i < mViewports.size(); ++i) {
        // The copy keeps the viewport alive while it renders, even if it is removed from the list
        // meanwhile.
        const Ref<GfxViewport> viewport = mViewports[i];
        viewport->Render(dt, static_cast<int>(i) * GfxViewport::ORDERS, isForced);
    }
}

void GfxRenderAction::OnBeforeDraw() {
    if (BlitRT) Graphics::Blit(BlitRT, mCamera->Target(), BlitMaterial);
}

GfxRenderActionDebug& GfxRenderAction::Debug() {
    if (!mDebug) mDebug = New<GfxRenderActionDebug>();
    return *mDebug;
}

void GfxRenderAction::OnAfterDraw() {
    if (mDebug) mDebug->Render();
}

}  // namespace qd
