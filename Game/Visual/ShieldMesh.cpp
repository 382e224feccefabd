/*
 * Merges the shields of a viewport into a single mesh, which is rebuilt only after a change.
 * Instances hold the state of one shield each and mark the owner as dirty; the next `Update` then
 * writes all visible ones anew. Scrolling and the blend between two looks run through material
 * values instead, so they need no rebuild until the next pair of looks is due.
 */
#include "Game/Visual/ShieldMesh.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Scene/SceneObject.h"
#include <numbers>

namespace qd {

namespace {

// The channels are used for other data than their names say: NORMAL carries the next colour, and
// TANGENT the present colour with the thickness. `PARTS` must match the fields in order and size,
// here 3 + 3 + 4 + 2 + 2 floats.
struct ShieldVertex {
    Vector3 Position;
    Vector3 Next;   // the colour to which the shield is changing
    Vector4 First;  // the shield's present colour, and its thickness
    Vector2 Uv, NextUv;
    static constexpr VertexPart PARTS[] = {{VertexChannel::POSITION, 3}, {VertexChannel::NORMAL, 3},
        {VertexChannel::TANGENT, 4}, {VertexChannel::UV, 2}, {VertexChannel::UV1, 2}};
};

// Takes the detailed model only at high quality and if the parameters name one. The result is the
// mesh of the first renderer, or null if the file holds no scene object or no renderer.
Ref<Mesh> LoadShieldModel(const ShieldMeshParams& params) {
    const bool isHigh = GfxQualitySettings::Inst().ShieldMesh == GfxQuality::Level::High && !params.MeshHigh.empty();
    const Ref<ZelObject> model = DataManager::Inst().LoadFromResourcesImmediately(
        (isHigh ? params.MeshHigh : params.Mesh) + ".fbx");
    const auto* root = dynamic_cast<const SceneObject*>(model.Get());
    if (!root) return nullptr;
    const std::vector<MeshRenderer*> renderers = root->GetAllInSubtree<MeshRenderer>(Inactive::INCLUDE);
    return renderers.empty() ? nullptr : renderers[0]->GetMesh();
}

}  // namespace

ShieldMesh& ShieldMesh::Create(Ref<const ShieldsParams> params, GfxViewport& viewport) {
    // The function runs only if the viewport has no shield mesh yet, so `params` has no effect on
    // an existing one.
    return viewport.FindOrMake<ShieldMesh>(
        GfxBatchKind::Mesh, "ShieldMesh", [&] { return New<ShieldMesh>(std::move(params), viewport); });
}

ShieldMesh::ShieldMesh(Ref<const ShieldsParams> params, GfxViewport& viewport)
    : GfxInstanceBase(
          viewport, "ShieldMesh", Gfx::Inst().GetMaterialTemplate("MaterialTemplates/ModuleShield")->Clone()),
      mParams(std::move(params)) {
    // Models that fail to load are left out, and `CreateInstance` then returns null for their
    // types. If a name occurs twice, the first model stays.
    for (const ShieldMeshParams& mesh : mParams->Meshes)
        if (const Ref<Mesh> model = mesh.Mesh.empty() ? nullptr : LoadShieldModel(mesh))
            mModels.try_emplace(mesh.Name, model);
}

void ShieldMesh::Dispose() {
    mInstances.clear();
    GfxInstanceBase::Dispose();
}

// ---- One shield ----

ShieldMesh::Instance::Instance(ShieldMesh& owner, const ShieldTypeParams& type, const Mesh& model)
    : mType(type), mModel(&model), mOwner(&owner) {}

void ShieldMesh::Instance::Dispose() {
    if (ShieldMesh* owner = std::exchange(mOwner, nullptr).Get()) {
        // The owner's list holds plain pointers, so the entry must go before the instance does, or
        // `Write` would read a dead object.
        std::erase(owner->mInstances, this);
        owner->mDirty = true;
    }
    Disposable::Dispose();
}

void ShieldMesh::Instance::SetVisible(bool value) {
    // Only a real change marks the mesh as dirty, so setting the same value in each frame causes
    // no rebuild. The same holds for the matrix and the strength.
    if (std::exchange(mVisible, value) != value && mOwner) mOwner->mDirty = true;
}

void ShieldMesh::Instance::SetMatrix(const Matrix4& value) {
    if (std::exchange(mMatrix, value) != value && mOwner) mOwner->mDirty = true;
}

void ShieldMesh::Instance::SetStrength(float value) {
    if (std::exchange(mStrength, value) != value && mOwner) mOwner->mDirty = true;
}

Ref<ShieldMesh::Instance> ShieldMesh::CreateInstance(std::string_view type) {
    const ShieldTypeParams* params = mParams->FindType(type);
    const auto model = params ? mModels.find(params->MeshName) : mModels.end();
    if (model == mModels.end() || params->display.empty()) {
        log.Error("Fail to create Shield Mesh with type [", type, "], missing / incorrect description");
        return nullptr;
    }
    const auto made = New<Instance>(*this, *params, *model->second);
    // The list doesn't own the shield: the caller must keep the returned reference.
    mInstances.push_back(made.Get());
    mDirty = true;
    return made;
}

// ---- The mesh of all shields ----

void ShieldMesh::SetDynamicTexture(const Ref<Texture>& texture) {
    static const Property COVERED = "_DynShieldTex";
    Look().Set(COVERED, texture);
}

void ShieldMesh::Update(const GfxFrameInfo& frame) {
    static const Property SCROLL = "_ScrollOffset", LERP = "_ShieldLerp";
    constexpr float SEGMENTS_A_SECOND = 0.65f, ROUND = 2 * std::numbers::pi_v<float>;
    const double time = TimeManager::GetGameTimeSeconds(), rounds = time * mParams->ScrollSpeed;
    // Only the fraction is passed on: 5.25 rounds give 0.25. It is taken in double precision,
    // before the conversion to float, so that scrolling stays smooth when the time is large.
    Look().Set(SCROLL, static_cast<float>(rounds - std::floor(rounds)));
    // All shields share one progress, which stands still while no visible shield has several
    // looks.
    if (std::ranges::any_of(mInstances, &Instance::HasMultipleDisplay)) {
        mProgress += frame.Dt * SEGMENTS_A_SECOND;
        // The vertices hold the present and the next look, so they must be rewritten when the
        // segment changes. This test has to come before the loop, which brings the progress below
        // 1 again.
        if (mProgress >= 1) mDirty = true;
        // A long frame can pass several segments: a progress of 2.3 adds two and leaves 0.3.
        for (; mProgress >= 1; --mProgress) ++mSegment;
        Look().Set(LERP,
            Vector4(ROUND, static_cast<float>(std::fmod(time, ROUND)), std::min(mProgress, 1 - mProgress), mProgress));
    }
    // Comes last, so that a new segment reaches the vertices in the same frame as its progress.
    if (std::exchange(mDirty, false)) Write();
}

void ShieldMesh::Write() {
    GetMesh().SetShape(MeshShape::TRIANGLES);
    GetMesh().SetVertexCount(0);
    mTriangles.clear();
    for (const Instance* shield : mInstances)
        if (shield->mVisible && shield->mStrength > 0) Append(*shield);
    GetMesh().SetTriangles(mTriangles);
}

void ShieldMesh::Append(const Instance& shield) {
    const std::vector<ShieldDisplayParams>& displays = shield.mType.display;
    // With three looks and segment 5, `now` is look 2 and `next` is look 0. A shield with one look
    // gets the same for both. `CreateInstance` refuses types without looks, so the divisor isn't
    // 0.
    const ShieldDisplayParams &now = displays[static_cast<size_t>(mSegment) % displays.size()],
                              &next = displays[static_cast<size_t>(mSegment + 1) % displays.size()];
    const Color strength(shield.mStrength, shield.mStrength, shield.mStrength),
        color = Color(now.Color) * strength, nextColor = Color(next.Color) * strength;
    const std::span<const ModelVertex> model = shield.mModel->Vertices<ModelVertex>();
    // The shield's vertices go behind those already written, and its indices move by the same
    // amount: with `first` 100, the model's index 2 becomes 102.
    const size_t first = GetMesh().VertexCount();
    std::span<ShieldVertex> vertices = GetMesh().Reserve<ShieldVertex>(first + model.size()).subspan(first);
    for (size_t i = 0; i < model.size(); ++i)
        vertices[i] = {TransformPoint(shield.mMatrix, model[i].Position), {nextColor.r, nextColor.g, nextColor.b},
            {color.r, color.g, color.b, model[i].Tint.r / 255.0f},
            {now.UVOffsetU + now.UVScaleU * model[i].Uv.x, model[i].Uv.y},
            {next.UVOffsetU + next.UVScaleU * model[i].Uv.x, model[i].Uv.y}};
    GetMesh().SetVertexCount(first + model.size());
    for (uint32_t index : shield.mModel->Triangles()) mTriangles.push_back(static_cast<uint32_t>(first) + index);
}

}  // namespace qd
