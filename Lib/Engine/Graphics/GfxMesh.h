#pragma once
#include "Lib/Engine/Graphics/GfxDisplay3D.h"
#include "Lib/Engine/Graphics/VisualParams.h"
#include "Platform/Base/Call.h"

namespace qd {

class Animator;
class FxQualityLevelComponent;
class GfxMeshBuilder;
class GfxViewport;
class Material;
class MeshBehaviourComponent;
class MeshMaterialOverrideComponent;
class MeshRenderer;
class ParticleSystem;

// A model in a viewport. It is loaded from a file, and can have animations, effects and different looks. Set its
// properties first, then call `Init`, then `Load`. Main thread.
class GfxMesh : public GfxDisplay3D {
public:
    using LoadedCall = CallWith<Ref<GfxDisplay3D>>;

    // The model is drawn in this layer instead of the layer of its viewport.
    void SetCustomLayer(int layer) { mCustomLayer = layer; }
    void SetCustomParent(SceneObject* parent) { mCustomParent = parent; }  // the model then isn't in a viewport
    // A model in a preview has its own effects, and always shows its first look.
    void SetIsInPreview(bool value) { mIsInPreview = value; }
    // For a model that is split into several files: `value` loads and combines them.
    void SetPieces(Ref<GfxMeshBuilder> value);
    void Init(std::string_view viewportName);
    void Init(Ref<const VisualParams> params);  // `params` names the viewport and the high-resolution textures

    // Calls `onLoaded` once with this object, when the model and all textures that are on the disk have been loaded. If
    // loading fails, a bright box is shown instead of the model.
    virtual void Load(std::string_view url, Ref<LoadedCall> onLoaded, std::string_view skin = {});
    // Uses a model that has already been loaded.
    void AssignMesh(SceneObject& model, std::string_view url, std::string_view skin = {});
    void Dispose() override;

    void SetTransform(const Vector3& position, const Vector3& scale, const Quaternion& rotation) override;
    SceneObject* Root() const override { return mRoot.Get(); }
    GfxViewport* Viewport() const { return mViewport.Get(); }
    bool Visible() const override { return mVisible; }
    void SetVisible(bool value) override;

    void TriggerAnimation(std::string_view name) override;
    void SetAnimationSpeed(float speed) override;
    bool HasAnimationTriggers() const override { return !mTriggers.empty(); }

    // These change all materials of the model. They do nothing in a preview.
    void SwapMaterial(std::string_view look, std::string_view overrideName = {}) override;
    void SetMaterialValue(Property name, const ShaderValues::Value& value) override;
    void EnableMaterialKeyword(std::string_view keyword) override;
    void AddPrimeShiftMeshMaterialOverrideComponent() override;

    Bounds GetLocalBound() const override { return mLocalBound; }
    Bounds GetWorldBound() const override { return mWorldBound; }
    Box GetWorldBox() const override { return mWorldBox; }
    float GetTopZ(const Vector2& point) const override;
    bool IsSeenAt(const Vector2& point) const override { return FindTop(point).has_value(); }
    int GetPointDistanceZone(const Vector3& point, LightZones zones, std::span<float, 4> results) const override;
    int GetLineDistanceZone(
        const Vector3& from, const Vector3& to, LightZones zones, std::span<float, 4> results) const override;
    Vector4 GetSHPosST() const override;
    Vector3 TransformPointToLocal(const Vector3& point) const;

private:
    static constexpr Logger log = Log::GetLoggerForClass<GfxMesh>();
    void OnModelLoaded(Ref<ZelObject> model);
    void OnModelFailed(std::string_view url);
    void Show(SceneObject& model);
    void CollectBoxes();
    void AddBox(const SceneObject* node, const Bounds& bounds);
    struct Zone {
        Vector2 Center, Half;
    };
    static int CountOf(LightZones zones);
    Zone SubBounds(LightZones zones, int index) const;
    static float DistanceTo(const Zone& zone, const Vector3& point);
    void UpdateWorldBound();
    // The height of the model's boxes at this point. Empty if there is no box.
    std::optional<float> FindTop(const Vector2& point) const;
    void LoadSharperTextures();
    void LoadTexture(const HighResTextureCrunchedParams& entry);
    void OnTextureLoaded(Ref<ZelObject> texture, Ref<Material> material, std::string_view slot,
        Ref<MeshMaterialOverrideComponent> looks, bool isAwaited);
    void OnTextureFailed(std::string_view url, bool isAwaited);
    void EndStage(bool isAwaited);
    template <class F> void ForEachMaterial(F change) const;

    WeakRef<GfxViewport> mViewport;
    Ref<const VisualParams> mParams;
    Ref<GfxMeshBuilder> mPieces;  // null once the model has been loaded
    int mCustomLayer = -1;
    WeakRef<SceneObject> mCustomParent;
    bool mIsInPreview = false, mVisible = true;
    std::string mUrl, mSkin;
    Ref<LoadedCall> mOnLoaded;
    int mAwaited = 0;  // how many files are still being loaded: the model, then its textures

    WeakRef<SceneObject> mRoot;
    WeakRef<Animator> mAnimator;
    std::vector<std::string_view> mTriggers;
    std::vector<WeakRef<ParticleSystem>> mParticleSystems;
    std::vector<WeakRef<MeshBehaviourComponent>> mBehaviours;
    std::vector<WeakRef<FxQualityLevelComponent>> mEffects;
    std::vector<WeakRef<MeshMaterialOverrideComponent>> mLooks;
    std::vector<WeakRef<MeshRenderer>> mFixedRenderers;  // renderers whose material can't be swapped

    std::vector<Box> mBoxes;  // relative to the root object
    struct Placed {           // a box in coordinates of the world
        glm::mat3 ToBox;
        Vector3 Center, Extents;  // along the axes of the box
    };
    std::vector<Placed> mPlaced;
    glm::mat3 mToLocal{0};
    Bounds mLocalBound, mWorldBound;
    Box mWorldBox;
    Vector3 mPosition{0};
    Quaternion mRotation{1, 0, 0, 0};
    float mScale = 0;  // models have the same scale on all axes
};

}  // namespace qd
