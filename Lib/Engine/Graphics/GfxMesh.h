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

// A model in a viewport: loaded by its address, with animations, effects, other looks, and boxes by which others find
// where it is. Set it up, `Init` it, then `Load`. Main thread.
class GfxMesh : public GfxDisplay3D {
public:
    using LoadedCall = CallWith<Ref<GfxDisplay3D>>;

    void SetCustomLayer(int layer) { mCustomLayer = layer; }  // a layer of the scene, in place of the viewport's
    void SetCustomParent(SceneObject* parent) { mCustomParent = parent; }  // it then belongs to no viewport
    // A preview has effects of its own, and always shows the model's first look.
    void SetIsInPreview(bool value) { mIsInPreview = value; }
    // Pieces to build it from, in place of the model at its address. Null: that model.
    void SetPieces(Ref<GfxMeshBuilder> value);
    void Init(std::string_view viewportName);
    void Init(Ref<const VisualParams> params);  // whose viewport and sharper textures it takes

    // Calls `onLoaded` once, with this object, as soon as the model and all textures that need no download have loaded.
    // If nothing can be loaded, a bright box is shown in place of the model.
    virtual void Load(std::string_view url, Ref<LoadedCall> onLoaded, std::string_view skin = {});
    // Shows a model that is loaded already.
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

    // These change all its materials. In a preview they do nothing.
    void SwapMaterial(std::string_view look, std::string_view overrideName = {}) override;
    void SetMaterialValue(Property name, const ShaderValues::Value& value) override;
    void EnableMaterialKeyword(std::string_view keyword) override;
    void AddPrimeShiftMeshMaterialOverrideComponent() override;

    Bounds GetLocalBound() const override { return mLocalBound; }
    Bounds GetWorldBound() const override { return mWorldBound; }
    Box GetWorldBox() const override { return mWorldBox; }
    float GetTopZ(const Vector2& point) const override;
    bool IsSeenAt(const Vector2& point) const override { return FindTop(point).has_value(); }
    int GetPointDistanceZone(const Vector3& point, Zones zones, std::span<float, 4> results) const override;
    int GetLineDistanceZone(
        const Vector3& from, const Vector3& to, Zones zones, std::span<float, 4> results) const override;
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
    static int CountOf(Zones zones);
    Zone ZoneAt(Zones zones, int index) const;
    static float DistanceTo(const Zone& zone, const Vector3& point);
    void UpdateWorldBound();
    // The z of the boxes' upper side at that point, if one is there.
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
    Ref<GfxMeshBuilder> mPieces;  // until it loads
    int mCustomLayer = -1;
    WeakRef<SceneObject> mCustomParent;
    bool mIsInPreview = false, mVisible = true;
    std::string mUrl, mSkin;
    Ref<LoadedCall> mOnLoaded;
    int mAwaited = 0;  // what it waits for: the model, then textures

    WeakRef<SceneObject> mRoot;
    WeakRef<Animator> mAnimator;
    std::vector<std::string_view> mTriggers;
    std::vector<WeakRef<ParticleSystem>> mParticleSystems;
    std::vector<WeakRef<MeshBehaviourComponent>> mBehaviours;
    std::vector<WeakRef<FxQualityLevelComponent>> mEffects;
    std::vector<WeakRef<MeshMaterialOverrideComponent>> mLooks;
    std::vector<WeakRef<MeshRenderer>> mSimpleRenderers;  // those without other looks

    std::vector<Box> mBoxes;  // in the root's space
    struct Placed {           // such a box in the world's space
        glm::mat3 ToBox;
        Vector3 Center, Extents;  // in the box's directions
    };
    std::vector<Placed> mPlaced;
    glm::mat3 mToLocal{0};
    Bounds mLocalBound, mWorldBound;
    Box mWorldBox;
    Vector3 mPosition{0};
    Quaternion mRotation{1, 0, 0, 0};
    float mScale = 0;  // a single number, as models aren't stretched
};

}  // namespace qd
