#include "Game/Visual/HudMesh.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Templates/Template.h"

namespace qd {

DESCRIBE_RECORD(SingleHudParams)

HudMesh::HudMesh(const SingleHudParams& params) : mName(params.Name), mKeyframer(params.AnimationActive) {
    const std::string address = params.Mesh + "_template.template";
    const Ref<ZelObject> found = DataManager::Inst().LoadFromResourcesImmediately(address);
    const auto* model = dynamic_cast<const Template*>(found.Get());
    if (!model) {
        log.Error("Failed to load ", address);
        return;
    }
    mRoot = &model->Instantiate();
    mRoot->SetName(mName);
    mRoot->SetLocalScale(Vector3(params.Scale));
    FindParts();
}

void HudMesh::FindParts() {
    for (const Ref<SceneObject>& child : mRoot->Children()) {
        auto* skin = child->Get<SkinnedMeshRenderer>();
        DebugUtils::Assert(!skin || !mSkin, "HudMesh ", mName, " contains more than one skin");
        if (skin) mSkin = skin;
        else mTargets.try_emplace(child->Name(), child);
    }
    DebugUtils::Assert(mTargets.size() <= MAX_BONES, "HudMesh ", mName,
        " uses more than max number of bones: ", mTargets.size(), ", max: ", MAX_BONES);
}

void HudMesh::Dispose() {
    SafeDispose(mRoot);
    mTargets.clear();
    Disposable::Dispose();
}

SceneObject* HudMesh::GetBoneByName(std::string_view name) const {
    const auto found = mTargets.find(name);
    return found == mTargets.end() ? nullptr : found->second.Get();
}

void HudMesh::Update(const KeyframeInterpolators& inputs) {
    static const Property COLOR_TEXTURE = "_ColorTex";
    constexpr float USUAL_SHAPE = 4.0f / 3;
    if (!mRoot) return;
    mEdgeDockMultiplier = static_cast<float>(Gfx::RenderWidth()) / static_cast<float>(Gfx::RenderHeight())
        / USUAL_SHAPE;
    mColors.fill(Color::WHITE);
    mKeyframer.Update(*this, inputs);
    mColorsTexture->SetPixels(std::span<const Color>(mColors));
    if (mSkin && mSkin->SharedMaterial()) mSkin->SharedMaterial()->Set(COLOR_TEXTURE, Ref<Texture>(mColorsTexture));
}

void HudMesh::ApplyKeyframerResult(const GfxKeyframeTarget& target, const KeyframeResult& result) {
    SceneObject* bone = GetBoneByName(target.TargetName);
    if (!bone) return log.Warn("Hud animation: unknown target: ", target.TargetName);
    static const Quaternion TO_THE_CAMERA = FromEuler({0, 180, 0});
    if (result.PosDirty)
        bone->SetLocalPosition({result.Pos.x * (target.EdgeDock ? mEdgeDockMultiplier : 1), result.Pos.y, 0});
    if (result.ScaleDirty) bone->SetLocalScale(Vector3(result.Scale));
    if (result.RotDirty) bone->SetLocalRotation(FromEuler({0, 0, result.Rot}) * TO_THE_CAMERA);
    if (!result.ColorDirty) return;
    const auto index = static_cast<size_t>(target.BoneIndex);  // below 0, it is a large one
    DebugUtils::Assert(index < COLORS, "Invalid BoneIndex");
    if (index < COLORS) mColors[index] = result.Color;
}

}  // namespace qd
