/*
 * Connects a batch to the primitive that draws it. Each `Render` first lets the derived class
 * update the mesh, then sets the material's place in the drawing order, and finally decides
 * whether the primitive is visible, which depends on the new mesh.
 */
#include "Lib/Engine/Graphics/GfxInstanceBase.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/Texture.h"

namespace qd {

GfxInstanceBase::GfxInstanceBase(GfxViewport& viewport, std::string_view name, Ref<Material> look, RendererType type)
    : mPrimitive(New<GfxPrimitive>(
          viewport.Name() + " # " + std::string(name), &viewport.RenderAction().DebuggingSceneObject(), type)) {
    mPrimitive->SetCullingLayer(viewport.CullingLayer());
    mPrimitive->SetMaterial(std::move(look));
    // Stays hidden until `Render` or `SetActive` has checked that there is something to draw.
    mPrimitive->SetVisible(false);
}

void GfxInstanceBase::Dispose() {
    mPrimitive->Dispose();
    Disposable::Dispose();
}

void GfxInstanceBase::Render(const GfxFrameInfo& frame) {
    Update(frame);
    if (mPrimitive->GetMaterial()) Look().SetQueue(frame.Order);
    UpdateVisibility();
}

void GfxInstanceBase::SetActive(bool value) {
    // This only hides the batch: `Render` still calls `Update` while it is inactive.
    mActive = value;
    UpdateVisibility();
}

void GfxInstanceBase::UpdateVisibility() {
    // A primitive without a mesh depends on `mActive` alone, while an empty mesh hides it.
    mPrimitive->SetVisible(mActive && (!mPrimitive->GetMesh() || GetMesh().VertexCount() > 0));
}

bool GfxInstanceBase::ShowTexture(Property name, const Ref<Texture>& texture) {
    if (Look().GetTexture(name) != texture) Look().Set(name, texture);
    return static_cast<bool>(texture);
}

}  // namespace qd
