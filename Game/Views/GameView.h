#pragma once
#include "Game/Data/ViewParams.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Math/IsoCartXForms.h"

namespace qd {

class BaseObject;

// A scene with buildings and ships that is seen from above at a slant: the player's base, or a battle. It loads the
// pictures of its objects, and loads them again when an object looks different.
class GameView : public CommonView {
public:
    explicit GameView(GameController& controller);
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;

    using CommonView::Background;
    const IsoCartXForms& Iso() const { return mIso; }
    Layer& ModuleEntityLayer() const { return *mModuleEntityLayer; }
    Layer& ShipEntityLayer() const { return *mShipEntityLayer; }
    void ScrollToBaseObject(const Entity& target, float time);  // `time` in seconds
    // loads an entity for this object, if the view shows objects of its kind
    virtual void OnCreateControllerObject(ObjectController& object);

    void RequestRefresh() { mIsOld = true; }  // call it when an object has moved, looks different or was selected
    Event<> OnObjectsChanged;                 // raised at most once a frame
protected:
    struct Surroundings {
        Rect Bounds;              // the area over which the camera scrolls
        std::string Sky;          // the name of a background in `GameAssets/Background/Params`
        std::string ZoomSetting;  // the client setting that keeps the player's zoom
    };
    virtual Surroundings GetSurroundings() const = 0;
    virtual void OnObjectTapped(BaseObject& object);
    // `isNew`: false if only its look has changed
    virtual void OnObjectShown(BaseObject& /*object*/, bool /*isNew*/) {}
    const GameViewParams& Look() const { return *mLook; }
    int SectorIndex() const;
private:
    const CommonViewParams* GetCommonViewParams() const override { return mLook.Get(); }
    // `TILE_SIZE` is the size of a cell in the pictures of buildings.
    static constexpr float TILE_SIZE = 96, VIEW_ANGLE = 45;
    // the file that describes the object's look; empty if there is none
    static std::string GetParamsUrl(const ObjectController& object);
    void LoadObject(ObjectController& object);
    void OnGridObjectLoaded(
        Ref<Entity> entity, std::string_view url, ObjectController& object, MultiStageCallback* stage);
    void RefreshLooks();

    const RealtimeParameters<GameViewParams> mParams{GameViewParams::URL};
    Ref<const GameViewParams> mLook;  // default values if the content has no settings for this view
    const IsoCartXForms mIso{TILE_SIZE, VIEW_ANGLE};
    Ref<Layer> mModuleEntityLayer, mShipEntityLayer;
    bool mIsOld = true;
};

}  // namespace qd
