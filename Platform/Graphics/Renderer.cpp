#include "Platform/Graphics/Renderer.h"
#include "Platform/Base/TypeInfo.h"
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
    if (mMaterial && !mMaterial->IsOfRenderer()) mMaterial = mMaterial->CloneForRenderer();
    return mMaterial;
}

Vector3 Renderer::Center() const { return Object().Position(); }

bool MeshRenderer::Prepare(DrawItem& item) {
    item.Shape = mMesh.Get();
    return item.Shape;
}

void SkinnedMeshRenderer::SetBones(std::vector<Bone> bones) {
    mBones = std::move(bones);
    mBones.resize(std::min<size_t>(mBones.size(), MAX_BONES));
    mPlaces.resize(mBones.size());
}

bool SkinnedMeshRenderer::Prepare(DrawItem& item) {
    for (size_t i = 0; i < mBones.size(); ++i)
        if (SceneObject* object = mBones[i].Object.Get()) mPlaces[i] = object->WorldMatrix() * mBones[i].BindPose;
    item.Bones = mPlaces;
    return MeshRenderer::Prepare(item);
}

}  // namespace qd
