/*
 * Creates a scene object with, if wanted, a renderer and an empty mesh, and passes material, layer
 * and visibility on to them. Object and renderer are held weakly, so these calls check for null
 * first, as the object may be gone.
 */
#include "Lib/Engine/Graphics/GfxPrimitive.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

GfxPrimitive::GfxPrimitive(std::string_view name, SceneObject* parent, RendererType type)
    : mSceneObject(New<SceneObject>(name, parent)) {
    if (type == RendererType::None) return;
    mMesh = New<Mesh>();
    mRenderer = type == RendererType::Mesh ? &mSceneObject->Add<MeshRenderer>()
                                           : &mSceneObject->Add<SkinnedMeshRenderer>();
    mRenderer->SetMesh(mMesh);
}

void GfxPrimitive::Dispose() {
    SafeDispose(mSceneObject);
    Disposable::Dispose();
}

SkinnedMeshRenderer* GfxPrimitive::GetSkinnedRenderer() const {
    return dynamic_cast<SkinnedMeshRenderer*>(mRenderer.Get());
}

void GfxPrimitive::SetMaterial(Ref<Material> value) {
    mMaterial = std::move(value);
    // Without a renderer, the material is only kept for `GetMaterial`.
    if (mRenderer) mRenderer->SetMaterial(mMaterial);
}

void GfxPrimitive::SetCullingLayer(int layer) {
    if (mSceneObject) mSceneObject->SetLayer(layer);
}

void GfxPrimitive::SetVisible(bool value) {
    // Only an actual change is passed on.
    if (mSceneObject && mSceneObject->IsActive() != value) mSceneObject->SetActive(value);
}

bool GfxPrimitive::IsVisible() const { return mSceneObject && mSceneObject->IsActive(); }

}  // namespace qd
