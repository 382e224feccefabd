#pragma once
#include "Platform/Graphics/LayerMask.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Camera;

// Something that cameras draw at its object's place, in the order of its material's queue number alone; of equal ones
// the farther first, then in the order of their creation.
class Renderer : public Component {
    DESCRIBED(Renderer, Component)
    FIELD(Ref<Material>, m_Material);
    FIELD(ShaderValues, m_Values);
    DESCRIBED_END
public:
    // The material that it shares with others, and one that belongs to it alone: a copy, made when it is first asked
    // for, which later changes to the shared one don't reach.
    const Ref<Material>& SharedMaterial() const { return m_Material; }
    const Ref<Material>& OwnMaterial();
    void SetMaterial(Ref<Material> material) { m_Material = std::move(material); }

    ShaderValues& Values() { return m_Values; }  // of this renderer, over those of its material

    // Squeezes its depth between these two, as an orthographic camera sees them, so that it lies before or behind
    // another renderer at the same place and neither cuts through the other. The same number twice: it keeps its depth.
    void SetDepthSlice(const Vector2& value) { mDepthSlice = value; }

    // Adds what is to be drawn; false when that is nothing. `item` has the material, the values and the object's place.
    virtual bool Prepare(DrawItem& item, const Camera& camera) = 0;
    virtual Vector3 Center() const;  // its distance decides when the renderer is drawn
    // Its bounds around its object's place; null: they aren't known, and it is always drawn.
    virtual const Bounds* Size() const { return nullptr; }

protected:
    Renderer();
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class SceneRenderer;
    const uint32_t mNumber;  // grows with each new renderer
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

// A mesh whose vertices follow up to 30 objects, its bones, each vertex one of them. The mesh has the bones' places at
// rest. Without them it is drawn as it is.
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

// Lights the layers of its mask along its object's forward axis. Of several for a layer the first one counts.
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
