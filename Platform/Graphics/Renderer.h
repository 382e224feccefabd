#pragma once
#include "Platform/Graphics/LayerMask.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Camera;

// Something that cameras draw at its object's place. The drawing order follows the queue number of its material. With
// equal numbers, the farther renderer is drawn first, and after that the older one.
class Renderer : public Component {
    DESCRIBED(Renderer, Component)
    FIELD(Ref<Material>, m_Material);
    FIELD(ShaderValues, m_Values);
    DESCRIBED_END
public:
    // `SharedMaterial` can be used by other renderers, too. `OwnMaterial` makes a copy for this renderer at the first
    // call. Later changes of the shared material don't affect the copy.
    const Ref<Material>& SharedMaterial() const { return m_Material; }
    const Ref<Material>& OwnMaterial();
    void SetMaterial(Ref<Material> material) { m_Material = std::move(material); }

    ShaderValues& Values() { return m_Values; }  // values of this renderer, which replace those of its material

    // Compresses its depth to a range between two values, as an orthographic camera sees them. So the renderer is
    // completely in front of or behind another one at the same place. If both values are equal, the depth isn't
    // changed.
    void SetDepthSlice(const Vector2& value) { mDepthSlice = value; }

    // Completes `item`, which has the material, the values and the object's place already. Returns false if there is
    // nothing to draw.
    virtual bool Prepare(DrawItem& item, const Camera& camera) = 0;
    virtual Vector3 Center() const;  // the point whose distance decides the drawing order
    // The renderer's bounds relative to its object's place. Null: they aren't known, so it is always drawn.
    virtual const Bounds* Size() const { return nullptr; }

protected:
    Renderer();
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class SceneRenderer;
    const uint32_t mNumber;  // higher for each new renderer
    Vector2 mDepthSlice{0};
    static inline std::vector<Renderer*> sRunning;
};

// Draws a mesh as it is.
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

// A mesh that is moved by up to 30 objects, its bones. Each vertex follows one of them. The mesh has the initial places
// of the bones. If it has none, it is drawn like any other mesh.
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

// A light that shines along its object's forward axis on the layers of its mask. If several lights have the same layer,
// only the first one is used.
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
