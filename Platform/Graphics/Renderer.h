#pragma once
#include "Platform/Graphics/LayerMask.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Camera;

// Something that cameras draw at its object's position. Renderers are drawn in the order of their materials' queue
// numbers. Those with the same number are drawn from back to front, and at the same distance the oldest one comes
// first.
class Renderer : public Component {
    DESCRIBED(Renderer, Component)
    FIELD(Ref<Material>, m_Material);
    FIELD(ShaderValues, m_Values);
    DESCRIBED_END
public:
    // Other renderers can use `SharedMaterial`, too. The first call of `OwnMaterial` makes a copy for this renderer,
    // which later changes of the shared material don't affect.
    const Ref<Material>& SharedMaterial() const { return m_Material; }
    const Ref<Material>& OwnMaterial();
    void SetMaterial(Ref<Material> material) { m_Material = std::move(material); }

    ShaderValues& Values() { return m_Values; }  // they replace the values of the material

    // For orthographic cameras: sets where the renderer begins and ends along the camera's axis. Other renderers at the
    // same position are then completely in front of it or behind it. If both values are equal, this has no effect.
    void SetDepthRange(const Vector2& value) { mDepthSlice = value; }

    // Completes `item`, in which the material, its values and the object's matrix are already set. Returns false if
    // there is nothing to draw.
    virtual bool Prepare(DrawItem& item, const Camera& camera) = 0;
    virtual Vector3 Center() const;  // the drawing order depends on this point's distance from the camera
    // The renderer's bounds in its object's coordinates. If this is null, the renderer is always drawn.
    virtual const Bounds* Size() const { return nullptr; }

protected:
    Renderer();
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class SceneRenderer;
    const uint32_t mNumber;  // newer renderers have higher numbers
    Vector2 mDepthSlice{0};
    static inline std::vector<Renderer*> sRunning;
};

class MeshRenderer : public Renderer {
    DESCRIBED(MeshRenderer, Renderer)
    FIELD(Ref<Mesh>, m_Mesh);
    DESCRIBED_END
public:
    const Ref<Mesh>& GetMesh() const { return m_Mesh; }
    void SetMesh(Ref<Mesh> mesh) { m_Mesh = std::move(mesh); }
    bool Prepare(DrawItem& item, const Camera& camera) override;
    const Bounds* Size() const override {
        return m_Mesh && m_Mesh->GetBounds().Extents != Vector3(0) ? &m_Mesh->GetBounds() : nullptr;
    }
};

// A mesh with up to 30 bones. A bone is an object, and each vertex of the mesh moves with one of them.
class SkinnedMeshRenderer : public MeshRenderer {
    DESCRIBED(SkinnedMeshRenderer, MeshRenderer)
    FIELD(std::vector<WeakRef<SceneObject>>, m_Bones);
    DESCRIBED_END
public:
    void SetBones(std::vector<WeakRef<SceneObject>> bones) { m_Bones = std::move(bones); }
    bool Prepare(DrawItem& item, const Camera& camera) override;
private:
    std::vector<Matrix4> mPlaces;
};

// A light along its object's forward axis. It shines on the layers of its mask. If several lights have a layer in
// common, only the first one shines there.
class DirectionalLight : public Component {
    DESCRIBED(DirectionalLight, Component)
    FIELD(Color, m_Color) = Color::WHITE;
    FIELD(float, m_Intensity) = 1;
    FIELD(LayerMask, m_Layers);
    DESCRIBED_END
public:
    void SetColor(const Color& value) { m_Color = value; }
    void SetIntensity(float value) { m_Intensity = value; }
    void SetLayers(LayerMask value) { m_Layers = value; }
private:
    friend class SceneRenderer;
    void OnEnabled() override;
    void OnDisabled() override;
    static inline std::vector<DirectionalLight*> sRunning;
};

}  // namespace qd
