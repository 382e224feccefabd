// Components that animate parts of models and of the interface: spin them, change their look, add effects, scroll.
#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Templates/Template.h"

namespace qd {

class MeshRenderer;
class ParticleSystem;

// Spins at a constant rate. `GfxMesh` updates it.
class MeshBehaviourComponent : public ZelBehaviour {
    DESCRIBED(MeshBehaviourComponent, ZelBehaviour)
public:
    struct RotateBehaviour {
        DESCRIBED_RECORD(RotateBehaviour)
        FIELD(bool, Enabled) = false;
        FIELD(Vector3, Angles);  // degrees per second
        DESCRIBED_END
    };
    FIELD(bool, OverrideTransform) = false;  // turns its own object; otherwise a model's root reads `LocalRotation`
    FIELD(RotateBehaviour, Rotation);
    DESCRIBED_END
    void UpdateBehaviour();
    const Quaternion& LocalRotation() const { return mLocalRotation; }  // the rotation since the start
private:
    Quaternion mLocalRotation{1, 0, 0, 0};
};

// Effects on a model that depend on the quality and on what the model does.
class FxQualityLevelComponent : public ZelBehaviour {
    DESCRIBED(FxQualityLevelComponent, ZelBehaviour)
public:
    // When it is on: always, or from the animation "activate" or "deactivate" on.
    enum class ActiveState { Always, OnAnimActivate, OnAnimDeactivate };
    struct TemplateInstance {
        DESCRIBED_RECORD(TemplateInstance)
        FIELD(Vector3, Position);
        FIELD(Vector3, Rotation);  // degrees
        FIELD(Vector3, Scale) = { 1, 1, 1 };
        FIELD(TemplateRef, Template);
        FIELD(std::string, HierarchyName);  // the object below this one where it belongs; empty: here
        FIELD(FxQualityLevelComponent::ActiveState, ActiveState) = ActiveState::Always;
        FIELD(bool, ActiveOnStart) = false;
        FIELD(bool, ActiveInPreview) = false;
        FIELD(GfxQuality::Level, Quality) = GfxQuality::Level::Low;
        DESCRIBED_END
    };
    FIELD(std::vector<TemplateInstance>, Instances);
    DESCRIBED_END

    // Whether this device shows effects of that level. `LowOnly` stands in for what only better ones show.
    static bool IsShown(GfxQuality::Level level);
    void CreateTemplates(bool isInPreview);
    void SetVisibleAll(bool on);
    void SetVisible(int index, bool on);
    void TriggerAnimation(std::string_view name);
private:
    static constexpr Logger log = Log::GetLoggerForClass<FxQualityLevelComponent>();
    static void Switch(SceneObject& object, bool on);
    std::vector<WeakRef<SceneObject>> mCreated;  // by the instances' numbers; null for those that aren't shown
};

// Changes the look of the renderer on its object: each look has a name and a material, which keeps some textures of the
// renderer's first material.
class MeshMaterialOverrideComponent : public ZelBehaviour {
    DESCRIBED(MeshMaterialOverrideComponent, ZelBehaviour)
public:
    static constexpr std::string_view DEFAULT = "default";  // the look that it came with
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

    // A look that is shown for the first time gets the material template of its name, or of `overrideName`.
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
