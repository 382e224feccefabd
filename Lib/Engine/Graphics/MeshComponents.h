// Components that animate parts of models and of the interface: spin them, change their look, add effects, scroll.
#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Templates/Template.h"

namespace qd {

class MeshRenderer;
class ParticleSystem;

// Spins at a constant speed. `GfxMesh` updates it.
class MeshBehaviourComponent : public ZelBehaviour {
    DESCRIBED(MeshBehaviourComponent, ZelBehaviour)
public:
    struct RotateBehaviour {
        DESCRIBED_RECORD(RotateBehaviour)
        FIELD(bool, Enabled) = false;
        FIELD(Vector3, Angles);  // degrees per second
        DESCRIBED_END
    };
    // true: turns its own object; false: the root of the model reads `LocalRotation`
    FIELD(bool, OverrideTransform) = false;
    FIELD(RotateBehaviour, Rotation);
    DESCRIBED_END
    void UpdateBehaviour();
    const Quaternion& LocalRotation() const { return mLocalRotation; }  // the rotation since the start
private:
    Quaternion mLocalRotation{1, 0, 0, 0};
};

// Effects on a model that depend on the device's quality and on the model's animations.
class FxQualityLevelComponent : public ZelBehaviour {
    DESCRIBED(FxQualityLevelComponent, ZelBehaviour)
public:
    // When the effects are visible: always, or after the animation "activate" or "deactivate" has begun.
    enum class ActiveState { Always, OnAnimActivate, OnAnimDeactivate };
    struct TemplateInstance {
        DESCRIBED_RECORD(TemplateInstance)
        FIELD(Vector3, Position);
        FIELD(Vector3, Rotation);  // degrees
        FIELD(Vector3, Scale) = { 1, 1, 1 };
        FIELD(TemplateRef, Template);
        // the name of the object below this one to which the instance belongs; empty: this object
        FIELD(std::string, HierarchyName);
        FIELD(FxQualityLevelComponent::ActiveState, ActiveState) = ActiveState::Always;
        FIELD(bool, ActiveOnStart) = false;
        FIELD(bool, ActiveInPreview) = false;
        FIELD(GfxQuality::Level, Quality) = GfxQuality::Level::Low;
        DESCRIBED_END
    };
    FIELD(std::vector<TemplateInstance>, Instances);
    DESCRIBED_END

    // Whether this device shows effects of this level. `LowOnly` effects are simple ones that are only shown if the
    // better ones aren't.
    static bool IsShown(GfxQuality::Level level);
    void CreateTemplates(bool isInPreview);
    void SetVisibleAll(bool on);
    void SetVisible(int index, bool on);
    void TriggerAnimation(std::string_view name);
private:
    static constexpr Logger log = Log::GetLoggerForClass<FxQualityLevelComponent>();
    static void Switch(SceneObject& object, bool on);
    std::vector<WeakRef<SceneObject>> mCreated;  // indexed like the instances; null for those that aren't shown
};

// Changes the look of the renderer on its object: each look has a name and a material, which keeps some textures of the
// renderer's first material.
class MeshMaterialOverrideComponent : public ZelBehaviour {
    DESCRIBED(MeshMaterialOverrideComponent, ZelBehaviour)
public:
    static constexpr std::string_view DEFAULT = "default";  // the look with the renderer's first material
    struct MaterialInfo {
        DESCRIBED_RECORD(MaterialInfo)
        FIELD(std::string, name);
        FIELD(std::vector<std::string>, textureNames);  // the textures to keep, such as "_MainTex"
        FIELD(std::vector<int>, visibleFxIds);          // the effects that are shown with this look; others are hidden
        FIELD(std::vector<int>, visibleLinkedObjectIds);
        DESCRIBED_END
    };
    FIELD(std::vector<MaterialInfo>, materialInfos);
    FIELD(std::vector<WeakRef<SceneObject>>, linkedObjects);  // objects that are only shown with some of the looks
    DESCRIBED_END

    // When a look is shown for the first time, it gets the material template with its own name, or with the name
    // `overrideName`.
    void SwapMaterial(std::string_view look, std::string_view overrideName = {});
    void UpdateTexture(std::string_view textureName);  // call it when the default look has got another texture
    Material* CurrentMaterial();                       // null for an unknown look
private:
    const MaterialInfo* Find(std::string_view look) const;
    const Ref<Material>& Original();
    void ShowParts(const MaterialInfo* info);

    std::map<std::string, Ref<Material>, std::less<>> mMaterials;
    std::string mLook{DEFAULT};
};

}  // namespace qd
