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

// An entity with a look, which its record describes. It shows one state at a time, as a picture or a model. The state
// depends on the entity's container in the data tree, on the pointer and on its disable bits. Pictures and models load
// in the background. If one arrives when it is no longer needed, it is kept hidden or dropped. Main thread.
class Visual : public Entity, public IBindable {
public:
    static constexpr std::string_view STATE_NORMAL = VisualParams::STATE_NORMAL, STATE_HOVER = "hover",
                                      STATE_DISABLED = "disabled", STATE_SELECTED = "selected";

    Event<std::string_view> OnVisualStateChanged;
    Vector3 Pos3{0}, Scale3{1};  // position and scale of the model
    Quaternion Rot3{1, 0, 0, 0};

    void Construct(Ref<const EntityParams> params) override;  // must be `VisualParams`, or none
    void Init() override;
    void InitVisual() override;
    void Dispose() override;
    void Render(const Vector2& position) override;

    // ---- State ----
    virtual void UpdateState();  // shows the state that `CurrentState` gives
    virtual std::string_view CurrentState() const;
    const std::string& CurrentVisualState() const { return mCurrentState; }  // the state that is shown at present
    virtual void SetState(std::string_view label);
    const std::string& Skin() const { return mSkin; }
    void SetSkin(std::string_view value) { mSkin = value; }  // used from the next change of state on
    void UpdateBind() override { UpdateState(); }
    void RecreateBinds() override;
    bool OnEnter() override;
    bool OnLeave() override;

    // ---- Place: `Pos` is where the hot spot is ----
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
    virtual bool HasDisplay() const;  // whether its picture or model has loaded
    const VisualParams* GetVisualParams() const { return mVisualParams.Get(); }
    const Vector3* FindDummy(std::string_view name) const;  // a named place on the picture or model, or null

    // ---- Effects: the record has groups of them; a group with the name of a state starts with this state ----
    void CreateFxGroup(std::string_view name, float scale = 1);  // replaces groups of the same kinds
    void RemoveFxGroup(GroupIndexType kinds);
    void RemoveFxGroup(std::string_view name);
    void SetFxGroupVisible(bool value);

protected:
    using DisplayCall = CallWith<Ref<GfxDisplay>>;
    using Display3DCall = CallWith<Ref<GfxDisplay3D>>;
    // These load the picture of a state, or a model, and call `onLoaded` when it has loaded, perhaps before they
    // return. `CreateDisplay3D` also returns the model while it is still loading, so that the visual can dispose it.
    virtual void CreateDisplay(std::string_view state, Ref<DisplayCall> onLoaded);
    virtual Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded);
    virtual void PreprocessMesh(GfxMesh&) {}  // sets the model's layer or parent before it loads
    virtual void SetDisplay(const Ref<GfxDisplay>& display);
    virtual void SetDisplay3D(const Ref<GfxDisplay3D>& display);
    virtual void OnStateChanged(std::string_view label);
    virtual void OnDisplayLoad(Ref<GfxDisplay> display, std::string_view url);
    virtual void OnDisplay3DLoad(Ref<GfxDisplay3D> display, std::string_view url);
    virtual void ExtractSize(GfxDisplay& display);  // sets the entity's size to that of its picture
    virtual void UpdateVisualPosition();
    virtual bool ShouldUseDummy(const Dummy&) const { return true; }
    struct FxGroupInstance {
        FxHandle Fx;
        const FxGroupParams::Item* Item;  // `Item` and `Group` point into the record
        const FxGroupParams* Group;
        Vector3 Offset;  // relative to the visual; turns with the model if `IsOnModel` is set
        bool IsOnModel;
    };
    virtual void RenderFxInstances(const Vector3& position);
    virtual void RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position);

    Vector2 OwnPos() const override { return mArea.Min(); }
    bool IsMaskHit(const Vector2& point) const override { return !HasHitMask() || TestMaskHit(point) != 0; }

private:
    static constexpr float HITMASK_SCALE = 0.25f;  // the mask has a quarter of the visual's width and height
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
    std::map<std::string, Ref<GfxDisplay>, std::less<>> mDisplayCache;  // all pictures that the visual has shown
    Ref<GfxDisplay3D> mCurrentDisplay3D, mLoadingDisplay3D;
    std::map<std::string, Vector3, std::less<>> mDummies;
    std::vector<FxGroupInstance> mFxInstances;
    bool mHasPlaces = false;  // whether the places for effects on the picture are known, so that effects can be made
    bool mFxGroupVisible = true;
    ContextBinds mBinds;
};

}  // namespace qd
