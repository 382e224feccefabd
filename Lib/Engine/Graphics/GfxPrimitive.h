#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Renderer.h"

namespace qd {

enum class RendererType { None, Mesh, SkinnedMesh };

// Shows one mesh with one material, in a scene object of its own, which `Dispose` destroys.
class GfxPrimitive : public Disposable {
public:
    GfxPrimitive(std::string_view name, SceneObject* parent, RendererType type = RendererType::Mesh);
    void Dispose() override;

    SceneObject* GetSceneObject() const { return mSceneObject.Get(); }  // null after `Dispose`
    MeshRenderer* GetRenderer() const { return mRenderer.Get(); }       // null for the type `None`
    SkinnedMeshRenderer* GetSkinnedRenderer() const;                    // null for other types
    const Ref<Mesh>& GetMesh() const { return mMesh; }

    // The object's own material, or the one that was set.
    const Ref<Material>& GetMaterial() const { return mMaterial; }
    void SetMaterial(Ref<Material> value);
    void SetCullingLayer(int layer);  // decides which cameras show the object
    void SetVisible(bool value);
    bool IsVisible() const;

private:
    WeakRef<SceneObject> mSceneObject;
    WeakRef<MeshRenderer> mRenderer;
    Ref<Mesh> mMesh;
    Ref<Material> mMaterial;
};

}  // namespace qd
