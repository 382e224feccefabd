// Components that rotate models, change their look, or add effects to them.
#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Templates/Template.h"

namespace qd {

class MeshRenderer;
class ParticleSystem;

// Rotates at a constant speed. `GfxMesh` updates this component.
class MeshBehaviourComponent : public ZelBehaviour {
    DESCRIBED(MeshBehaviourComponent, ZelBehaviour)
public:
    struct RotateBehaviour {
        DESCRIBED_RECORD(RotateBehaviour)
        FIELD(bool, Enabled) = false;
        FIELD(Vector3, Angles);  // in degrees per second
        DESCRIBED_END
    };
    // True: only the object with this component rotates. False: the whole model rotates, and the component must be on
    // the model's root object.
    FIELD(bool, OverrideTransform) = false;
    FIELD(RotateBehaviour, Rotation);
    DESCRIBED_END
    void UpdateBehaviour();
    const Quaternion& LocalRotation() const { return mLocalRotation; }  // how far it has turned since the start
private:
    Quaternion mLocalRotation{1, 0, 0, 0};
};

// Effects on a model. The graphics quality and the model's animations decide which of them are shown.
class FxQualityLevelComponent : public ZelBehaviour {
    DESCRIBED(FxQualityLevelComponent, ZelBehaviour)
public:
    // When the effects are visible: always, or after the model's animation "activate" or "deactivate" has begun.
    enum class ActiveState { Always, OnAnimActivate, OnAnimDeactivate };
    struct TemplateInstance {
        DESCRIBED_RECORD(TemplateInstance)
        FIELD(Vector3, Position);
        FIELD(Vector3, Rotation);  // in degrees
        FIELD(Vector3, Scale) = { 1, 1, 1 };
        FIELD(TemplateRef, Template);
        // The name of the descendant to which the effect is attached. If empty, it is attached to this object.
        FIELD(std::string, HierarchyName);
        FIELD(FxQualityLevelComponent::ActiveState, ActiveState) = ActiveState::Always;
        FIELD(bool, ActiveOnStart) = false;
        FIELD(bool, ActiveInPreview) = false;
        FIELD(GfxQuality::Level, Quality) = GfxQuality::Level::Low;
        DESCRIBED_END
    };
    FIELD(std::vector<TemplateInstance>, Instances);
    DESCRIBED_END

    // Whether effects of this level are shown on this device. `LowOnly` effects are simple substitutes, only for low
    // graphics quality.
    static bool IsShown(GfxQuality::Level level);
    void CreateTemplates(bool isInPreview);
    void SetVisibleAll(bool on);
    void SetVisible(int index, bool on);
    void TriggerAnimation(std::string_view name);
private:
    static constexpr Logger log = Log::GetLoggerForClass<FxQualityLevelComponent>();
    static void Switch(SceneObject& object, bool on);
    // has the same indices as the list of instances; null for instances that aren't shown
    std::vector<WeakRef<SceneObject>> mCreated;
};

// Lets the renderer on the same object have several looks, each with a name and a material.
class MeshMaterialOverrideComponent : public ZelBehaviour {
    DESCRIBED(MeshMaterialOverrideComponent, ZelBehaviour)
public:
    static constexpr std::string_view DEFAULT = "default";  // the look with the original material
    struct MaterialInfo {
        DESCRIBED_RECORD(MaterialInfo)
        FIELD(std::string, name);
        // names of textures, such as "_MainTex", that this look takes from the original material
        FIELD(std::vector<std::string>, textureNames);
        FIELD(std::vector<int>, visibleFxIds);  // the effects that are visible with this look
        FIELD(std::vector<int>, visibleLinkedObjectIds);
        DESCRIBED_END
    };
    FIELD(std::vector<MaterialInfo>, materialInfos);
    FIELD(std::vector<WeakRef<SceneObject>>, linkedObjects);  // objects that are visible only with some of the looks
    DESCRIBED_END

    // Changes the look. The first time, this loads the material with the name of the look, or with `overrideName` if it
    // isn't empty.
    void SwapMaterial(std::string_view look, std::string_view overrideName = {});
    void UpdateTexture(std::string_view textureName);  // call this after changing a texture of the default look
    Material* CurrentMaterial();                       // null if there is no such look
private:
    const MaterialInfo* Find(std::string_view look) const;
    const Ref<Material>& Original();
    void ShowParts(const MaterialInfo* info);

    std::map<std::string, Ref<Material>, std::less<>> mMaterials;
    std::string mLook{DEFAULT};
};

}  // namespace qd
