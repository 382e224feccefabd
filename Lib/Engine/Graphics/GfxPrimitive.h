#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Renderer.h"

namespace qd {

enum class RendererType { None, Mesh, SkinnedMesh };

// A scene object that shows one mesh with one material. It is destroyed together with this object.
class GfxPrimitive : public Disposable {
public:
    GfxPrimitive(std::string_view name, SceneObject* parent, RendererType type = RendererType::Mesh);
    void Dispose() override;

    SceneObject* GetSceneObject() const { return mSceneObject.Get(); }  // null after `Dispose`
    MeshRenderer* GetRenderer() const { return mRenderer.Get(); }       // null for the type `None`
    SkinnedMeshRenderer* GetSkinnedRenderer() const;                    // null for other types
    const Ref<Mesh>& GetMesh() const { return mMesh; }

    // This object has its own material, unless another one was set.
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
