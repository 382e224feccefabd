#pragma once
#include "Game/Data/ViewParams.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Math/IsoCartXForms.h"

namespace qd {

class BaseObject;

// A place that is seen from above at a slant, with buildings and ships: the player's base, or a battle. It loads how
// they look, and again when that changes. `BaseDeck` is the ground of a base.
class GameView : public CommonView {
public:
    explicit GameView(GameController& controller);
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;

    using CommonView::Background;
    const IsoCartXForms& Iso() const { return mIso; }
    Layer& ModuleEntityLayer() const { return *mModuleEntityLayer; }
    Layer& ShipEntityLayer() const { return *mShipEntityLayer; }
    void ScrollToBaseObject(const Entity& target, float time);        // seconds
    virtual void OnCreateControllerObject(ObjectController& object);  // gives it its entity, if it has a place here

    void RequestRefresh() { mIsOld = true; }  // something stands or looks differently, or is chosen
    Event<> OnObjectsChanged;                 // once for all that a frame has changed
protected:
    struct Surroundings {
        Rect Bounds;              // over which the camera scrolls
        std::string Sky;          // a record of `GameAssets/Background/Params`
        std::string ZoomSetting;  // keeps the player's zoom
    };
    virtual Surroundings GetSurroundings() const = 0;
    virtual void OnObjectTapped(BaseObject& object);
    virtual void OnObjectShown(BaseObject& /*object*/, bool /*isNew*/) {}  // else it only looks different now
    const GameViewParams& Look() const { return *mLook; }
    int SectorIndex() const;
private:
    const CommonViewParams* GetCommonViewParams() const override { return mLook.Get(); }
    static constexpr float TILE_SIZE = 96, VIEW_ANGLE = 45;           // pictures are drawn for this tile size
    static std::string GetParamsUrl(const ObjectController& object);  // of its look; empty when it has none
    void LoadObject(ObjectController& object);
    void OnGridObjectLoaded(
        Ref<Entity> entity, std::string_view url, ObjectController& object, MultiStageCallback* stage);
    void RefreshLooks();

    const RealtimeParameters<GameViewParams> mParams{GameViewParams::URL};
    Ref<const GameViewParams> mLook;  // its defaults where content has none
    const IsoCartXForms mIso{TILE_SIZE, VIEW_ANGLE};
    Ref<Layer> mModuleEntityLayer, mShipEntityLayer;
    bool mIsOld = true;
};

}  // namespace qd
