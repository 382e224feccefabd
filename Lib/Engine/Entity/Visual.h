#pragma once
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/GfxDisplay.h"
#include "Lib/Engine/Graphics/GfxDisplay3D.h"
#include "Lib/Engine/Graphics/VisualParams.h"
#include "Platform/Base/Call.h"

namespace qd {

class GfxMesh;

// An entity with a picture or model, as its parameters describe. What is shown depends on the entity's state, which
// follows from its data, from the pointer and from whether it is disabled. Pictures and models are loaded in the
// background. Main thread.
class Visual : public Entity, public IBindable {
public:
    static constexpr std::string_view STATE_NORMAL = VisualParams::STATE_NORMAL, STATE_HOVER = "hover",
                                      STATE_DISABLED = "disabled", STATE_SELECTED = "selected";

    Event<std::string_view> OnVisualStateChanged;
    Vector3 Pos3{0}, Scale3{1};  // position and scale of the model
    Quaternion Rot3{1, 0, 0, 0};

    void Construct(Ref<const EntityParams> params) override;  // `params` must be `VisualParams` or null
    void Init() override;
    void InitVisual() override;
    void Dispose() override;
    void Render(const Vector2& position) override;

    // ---- State ----
    virtual void UpdateState();
    virtual std::string_view CurrentState() const;
    const std::string& CurrentVisualState() const { return mCurrentState; }
    virtual void SetState(std::string_view label);
    const std::string& Skin() const { return mSkin; }
    void SetSkin(std::string_view value) { mSkin = value; }  // takes effect when the state changes next
    void UpdateBind() override { UpdateState(); }
    void RecreateBinds() override;
    bool OnEnter() override;
    bool OnLeave() override;

    // ---- Position; `Pos` is the position of the picture's hot spot ----
    void SetPos(const Vector2& value) override;
    void SetArea(const Rect& value) override;
    const Vector2& HotSpot() const { return mHotSpot; }
    void SetHotSpot(const Vector2& value);
    float FindThisCoverageAt(const Vector2& point, int start, int end) override;
    void Pick(PickQuery& query) override;
    std::optional<Rect> PictureArea() const override {
        return mCurrentDisplay ? std::optional(mCurrentDisplay->SeenArea()) : std::nullopt;
    }
    bool HasHitMask() const { return mVisualParams && !mVisualParams->HitMask().empty(); }

    // ---- Pictures and models ----
    GfxDisplay* CurrentDisplay() const { return mCurrentDisplay.Get(); }
    GfxDisplay3D* CurrentDisplay3D() const { return mCurrentDisplay3D.Get(); }
    virtual bool HasDisplay() const;  // whether its picture or model has been loaded
    const VisualParams* GetVisualParams() const { return mVisualParams.Get(); }
    // a named position on the picture or model, or null
    const Vector3* FindDummy(std::string_view name) const;

    // ---- Groups of effects ----
    // Starts the effects of all groups with this name. They replace effects with the same `GroupIndexType`. When the
    // entity's state changes, this is called with the name of the new state.
    void CreateFxGroup(std::string_view name, float scale = 1);
    void RemoveFxGroup(GroupIndexType kinds);
    void RemoveFxGroup(std::string_view name);
    void SetFxGroupVisible(bool value);

protected:
    using DisplayCall = CallWith<Ref<GfxDisplay>>;
    using Display3DCall = CallWith<Ref<GfxDisplay3D>>;
    // Load the picture of a state, or a model. `onLoaded` may be called before these functions return.
    // `CreateDisplay3D` also returns a model that is still being loaded, so that it can be disposed.
    virtual void CreateDisplay(std::string_view state, Ref<DisplayCall> onLoaded);
    virtual Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded);
    virtual void PreprocessMesh(GfxMesh&) {}  // called before the model is loaded; can set its layer or parent
    virtual void SetDisplay(const Ref<GfxDisplay>& display);
    virtual void SetDisplay3D(const Ref<GfxDisplay3D>& display);
    virtual void OnStateChanged(std::string_view label);
    virtual void OnDisplayLoad(Ref<GfxDisplay> display, std::string_view url);
    virtual void OnDisplay3DLoad(Ref<GfxDisplay3D> display, std::string_view url);
    virtual void ExtractSize(GfxDisplay& display);  // gives the entity the size of its picture
    virtual void UpdateVisualPosition();
    virtual bool ShouldUseDummy(const Dummy&) const { return true; }
    struct FxGroupInstance {
        FxHandle Fx;
        const FxGroupParams::Item* Item;  // `Item` and `Group` belong to the entity's parameters
        const FxGroupParams* Group;
        Vector3 Offset;  // relative to the entity; if `IsOnModel` is set, it turns with the model
        bool IsOnModel;
    };
    virtual void RenderFxInstances(const Vector3& position);
    virtual void RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position);

    Vector2 OwnPos() const override { return mArea.Min(); }
    bool IsMaskHit(const Vector2& point) const override { return !HasHitMask() || TestMaskHit(point) != 0; }

private:
    static constexpr float HITMASK_SCALE = 0.25f;  // one element of the hit mask stands for 4 by 4 units of the entity
    void SetStateUrl(std::string_view url);
    void RemoveFxInstances(auto&& isMeant);
    void CheckFxSlots() const;
    void SetUpBinds();
    uint8_t TestMaskHit(const Vector2& point) const;
    bool IsSeenAt(const PickQuery& query) const;

    Ref<const VisualParams> mVisualParams;
    std::string mCurrentState, mCurrentUrl, mSkin;
    Vector2 mHotSpot{};
    Ref<GfxDisplay> mCurrentDisplay;
    // all pictures that have been shown, by their addresses
    std::map<std::string, Ref<GfxDisplay>, std::less<>> mDisplayCache;
    Ref<GfxDisplay3D> mCurrentDisplay3D, mLoadingDisplay3D;
    std::map<std::string, Vector3, std::less<>> mDummies;
    std::vector<FxGroupInstance> mFxInstances;
    // whether the positions for effects on the picture are known, so that effects can begin
    bool mHasPlaces = false;
    bool mFxGroupVisible = true;
    BoundNodes mBinds;
};

}  // namespace qd
