#include "Platform/Graphics/Renderer.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Graphics/ShaderSources.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(Renderer)
DESCRIBE(MeshRenderer)
DESCRIBE(SkinnedMeshRenderer)
DESCRIBE(DirectionalLight)

bool ReadValue(LayerMask& field, const Json& json, Reading& reading) {
    std::vector<int> layers;
    if (!ReadValue(layers, json, reading)) return false;
    uint32_t bits = 0;
    for (int layer : layers) {
        if (layer < 0 || layer > 31) return Expected("layers from 0 to 31", json, reading);
        bits |= 1u << layer;
    }
    field.Bits = bits;
    return true;
}

static uint32_t sLastNumber = 0;

Renderer::Renderer() : mNumber(++sLastNumber) {}

void Renderer::OnEnabled() { sRunning.push_back(this); }

void Renderer::OnDisabled() { std::erase(sRunning, this); }

void DirectionalLight::OnEnabled() { sRunning.push_back(this); }

void DirectionalLight::OnDisabled() { std::erase(sRunning, this); }

const Ref<Material>& Renderer::OwnMaterial() {
    if (m_Material && m_Material->Owner() != mNumber) m_Material = m_Material->CloneFor(mNumber);
    return m_Material;
}

Vector3 Renderer::Center() const { return Object().Position(); }

bool MeshRenderer::Prepare(DrawItem& item, const Camera&) {
    item.DrawnMesh = m_Mesh.Get();
    return item.DrawnMesh;
}

bool SkinnedMeshRenderer::Prepare(DrawItem& item, const Camera& camera) {
    if (!MeshRenderer::Prepare(item, camera)) return false;
    const std::span<const Matrix4> bindPoses = GetMesh()->BindPoses();
    if (bindPoses.empty()) return true;  // a simpler mesh without bones has replaced the original one
    mPlaces.resize(std::min<size_t>(m_Bones.size(), MAX_BONES));
    for (size_t i = 0; i < mPlaces.size(); ++i) {
        const SceneObject* bone = m_Bones[i].Get();
        mPlaces[i] = bone ? bone->WorldMatrix() : *item.World;
        if (i < bindPoses.size()) mPlaces[i] *= bindPoses[i];
    }
    item.Bones = mPlaces;
    item.World = nullptr;  // the bones' matrices already convert to world coordinates
    return true;
}

}  // namespace qd
