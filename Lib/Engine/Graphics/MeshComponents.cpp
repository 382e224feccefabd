/*
 * Turns models over time, creates the effects attached to them, and swaps a renderer's material
 * and visible extras when its look changes. `CreateTemplates` must run before effects can be shown
 * or triggered: it fills `mCreated`, which the other effect methods read by the same index as
 * `Instances`. A change of look runs from `SwapMaterial` through the materials cached by look to
 * `ShowParts`, which works on the effects component of the same object. The default material
 * supplies textures to the other looks, so it is recorded before the first swap.
 */
#include "Lib/Engine/Graphics/MeshComponents.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/ParticleSystem.h"

namespace qd {

DESCRIBE_RECORD(MeshBehaviourComponent::RotateBehaviour)
DESCRIBE(MeshBehaviourComponent)
DESCRIBE_RECORD(FxQualityLevelComponent::TemplateInstance)
DESCRIBE(FxQualityLevelComponent)
DESCRIBE_RECORD(MeshMaterialOverrideComponent::MaterialInfo)
DESCRIBE(MeshMaterialOverrideComponent)

void MeshBehaviourComponent::UpdateBehaviour() {
    if (!Rotation.Enabled) return;
    // With `Angles.y` = 90 and a scaled time step of 0.5 seconds, this step adds 45 degrees around
    // y. Normalizing each time keeps rounding errors from building up over many frames.
    mLocalRotation = normalize(mLocalRotation * FromEuler(Rotation.Angles * TimeManager::GetDtScaled()));
    // Without the override, the rotation is only accumulated here, and takes effect through
    // whoever reads `LocalRotation()`.
    if (OverrideTransform) Object().SetLocalRotation(mLocalRotation);
}

// ---- FxQualityLevelComponent ----

bool FxQualityLevelComponent::IsShown(GfxQuality::Level level) {
    const GfxQuality::Level quality = GfxQualitySettings::Inst().FxEvents;
    // `LowOnly` needs an exact match, while the other levels are minimums. At low quality both
    // `Low` and `LowOnly` effects pass; at a higher quality `Low` still passes but `LowOnly`
    // doesn't.
    return level == GfxQuality::Level::LowOnly ? quality == GfxQuality::Level::Low : level <= quality;
}

void FxQualityLevelComponent::CreateTemplates(bool isInPreview) {
    // Every instance gets a slot, even if it is skipped below. Otherwise the indices would shift,
    // and `visibleFxIds` and `TriggerAnimation` would reach the wrong effects.
    mCreated.assign(Instances.size(), nullptr);
    for (size_t i = 0; i < Instances.size(); ++i) {
        const TemplateInstance& entry = Instances[i];
        if (!entry.Template || !IsShown(entry.Quality) || (isInPreview && !entry.ActiveInPreview)) continue;
        SceneObject* parent = entry.HierarchyName.empty() ? &Object() : Object().FindChild(entry.HierarchyName);
        if (!parent) {
            log.Error("Object ", Object().Name(), " references child name in its hierarchy ", entry.HierarchyName,
                " which doesn't exist. Effect will not be created.");
            continue;
        }
        SceneObject* created = entry.Template.Instantiate(parent);
        if (!created) continue;
        created->SetLocalPosition(entry.Position);
        created->SetLocalRotation(FromEuler(entry.Rotation));
        created->SetLocalScale(entry.Scale);
        mCreated[i] = created;
        // `ActiveOnStart` has no influence on effects that are always active. The others start
        // switched off unless it is set.
        if (entry.ActiveState != ActiveState::Always && !entry.ActiveOnStart) Switch(*created, false);
    }
}

// A particle system only stops producing particles. Existing particles stay visible until they end.
void FxQualityLevelComponent::Switch(SceneObject& object, bool on) {
    ParticleSystem* particles = object.Get<ParticleSystem>();
    if (!particles) return object.SetActive(on);
    if (on) particles->Play();
    else particles->Stop();
}

void FxQualityLevelComponent::SetVisibleAll(bool on) {
    for (size_t i = 0; i < mCreated.size(); ++i) SetVisible(static_cast<int>(i), on);
}

// Unlike `Switch`, this acts on the whole object even if it has a particle system. Indices can
// come straight from `visibleFxIds`, so those out of range are ignored, as are effects that
// weren't created or no longer exist.
void FxQualityLevelComponent::SetVisible(int index, bool on) {
    if (index >= 0 && index < static_cast<int>(mCreated.size()) && mCreated[static_cast<size_t>(index)])
        mCreated[static_cast<size_t>(index)]->SetActive(on);
}

// A name that doesn't match an effect's own animation switches it off. "deactivate" therefore ends
// the `OnAnimActivate` effects and starts the `OnAnimDeactivate` ones, and any third name ends
// both. `Instances` must keep its order and size after `CreateTemplates`, because it is read with
// the indices of `mCreated`.
void FxQualityLevelComponent::TriggerAnimation(std::string_view name) {
    for (size_t i = 0; i < mCreated.size(); ++i) {
        const ActiveState state = Instances[i].ActiveState;
        if (!mCreated[i] || state == ActiveState::Always) continue;
        Switch(*mCreated[i], name == (state == ActiveState::OnAnimActivate ? "activate" : "deactivate"));
    }
}

// ---- MeshMaterialOverrideComponent ----

const Ref<Material>& MeshMaterialOverrideComponent::Original() {
    // The first successful call must come while the renderer still has its default material,
    // because whatever it holds then is kept as the original. Without a renderer the entry stays
    // null, and the next call tries again.
    Ref<Material>& original = mMaterials[std::string(DEFAULT)];
    if (!original)
        if (auto* renderer = Object().Get<MeshRenderer>()) original = renderer->OwnMaterial();
    return original;
}

const MeshMaterialOverrideComponent::MaterialInfo* MeshMaterialOverrideComponent::Find(std::string_view look) const {
    const auto found = std::ranges::find(materialInfos, look, &MaterialInfo::name);
    return found == materialInfos.end() ? nullptr : &*found;
}

Material* MeshMaterialOverrideComponent::CurrentMaterial() {
    (void)Original();
    // The call above fills the entry of the default look, which would be null here if nothing had
    // been swapped yet.
    return mMaterials[mLook].Get();
}

void MeshMaterialOverrideComponent::SwapMaterial(std::string_view look, std::string_view overrideName) {
    auto* renderer = Object().Get<MeshRenderer>();
    // Asking for the current look again does nothing, even with a different `overrideName`.
    if (look == mLook || !renderer) return;
    // This must precede `SetMaterial`, or the new look's material would be recorded as the
    // original.
    const Ref<Material> original = Original();
    mLook = look;
    const MaterialInfo* info = Find(look);
    Ref<Material>& material = mMaterials[mLook];
    // Only the first use of a look loads its material; later swaps take it from the map and ignore
    // `overrideName`. Look "gold" without an override loads "MaterialTemplates/gold".
    if (!material && info) {
        renderer->SetMaterial(Gfx::Inst().GetMaterialTemplate(
            "MaterialTemplates/" + std::string(overrideName.empty() ? look : overrideName)));
        // Read back from the renderer, so the template has to be set on it first.
        material = renderer->OwnMaterial();
        for (const std::string& name : info->textureNames)
            if (material && original) material->Set(name, original->GetTexture(name));
    }
    renderer->SetMaterial(material);
    // The default look passes null because `ShowParts` already shows everything for it.
    ShowParts(look == DEFAULT ? nullptr : info);
}

void MeshMaterialOverrideComponent::ShowParts(const MaterialInfo* info) {
    auto* effects = Object().Get<FxQualityLevelComponent>();
    if (!effects) return;
    const bool isDefault = mLook == DEFAULT;
    // First everything is switched on for the default look or off for any other. The lists of the
    // look then switch single parts back on, so they must be applied last.
    effects->SetVisibleAll(isDefault);
    for (const WeakRef<SceneObject>& object : linkedObjects)
        if (object) object->SetActive(isDefault);
    if (!info) return;
    for (int id : info->visibleFxIds) effects->SetVisible(id, true);
    for (int id : info->visibleLinkedObjectIds)
        if (id >= 0 && id < static_cast<int>(linkedObjects.size()) && linkedObjects[static_cast<size_t>(id)])
            linkedObjects[static_cast<size_t>(id)]->SetActive(true);
}

void MeshMaterialOverrideComponent::UpdateTexture(std::string_view textureName) {
    const Ref<Material> original = Original();
    // Covers only looks that have been loaded already. One loaded later copies the current texture
    // in `SwapMaterial`.
    for (const auto& [look, material] : mMaterials) {
        const MaterialInfo* info = Find(look);
        if (original && material && info
            && std::ranges::find(info->textureNames, textureName) != info->textureNames.end())
            material->Set(textureName, original->GetTexture(textureName));
    }
}

}  // namespace qd
