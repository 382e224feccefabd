#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Renderer.h"

namespace qd {

enum class RendererType { None, Mesh, SkinnedMesh };

// An object of the scene that shows one mesh with one material. This owns the object, the mesh and the material;
// disposing it removes the object from the scene.
class GfxPrimitive : public Disposable {
public:
    GfxPrimitive(std::string_view name, SceneObject* parent, RendererType type = RendererType::Mesh);
    void Dispose() override;

    SceneObject* GetSceneObject() const { return mSceneObject.Get(); }  // null after it was disposed
    MeshRenderer* GetRenderer() const { return mRenderer.Get(); }       // null for the type `None`
    SkinnedMeshRenderer* GetSkinnedRenderer() const;                    // null for other types
    const Ref<Mesh>& GetMesh() const { return mMesh; }

    // Its own material, unless `SetMaterial` has set a shared one.
    const Ref<Material>& GetMaterial() const { return mMaterial; }
    void SetMaterial(Ref<Material> value);
    void SetCullingLayer(int layer);  // the layer of the scene, which decides which cameras see it
    void SetVisible(bool value);
    bool IsVisible() const;

private:
    WeakRef<SceneObject> mSceneObject;
    WeakRef<MeshRenderer> mRenderer;
    Ref<Mesh> mMesh;
    Ref<Material> mMaterial;
};

}  // namespace qd
