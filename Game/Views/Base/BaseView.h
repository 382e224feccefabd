#pragma once
#include "Game/Views/GameView.h"
#include "Game/Views/MenuShade.h"
#include "Platform/Base/Slot.h"
#include <optional>

namespace qd {

class BaseController;
class BaseGround;
class BaseModule;
class BaseObjectController;
class GridPlacementManager;
class ModuleController;

// The view of the player's base. It finds places for new buildings, and a tap on an object opens its menu.
class BaseView : public GameView {
public:
    explicit BaseView(BaseController& base);
    // Null while another view is shown.
    static BaseView* Current() { return dynamic_cast<BaseView*>(ISceneView::Current()); }
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;
    bool DispatchBase(Tokens line) override;
    Ref<Worker> DefaultSwitchWorker() override;  // moves the camera to the main building
    bool HasRoads() const;
    bool IsLoaded() const override { return HasRoads() && GameView::IsLoaded(); }
    void SetScrollPos(Vector2& position, SceneObject& camera) override;
    void ShowPlanet(const Context* planet);  // `planet` is the definition of the planet that is shown below the base
    // A script may choose the place of the next new building.
    static inline Slot<std::optional<Vector2>(ModuleController& module, const GridPlacementManager& places)>
        OverridePlacement;
protected:
    Surroundings GetSurroundings() const override;
    void OnObjectShown(BaseObject& object, bool isNew) override;
    bool LeaveView() override;  // asks whether to quit
private:
    LitSpot MenuTargetSpot() const;
    void ShowHomePlanet();
    void FindPlaceFor(BaseModule& module);
    void OnCreateBaseObjectController(BaseObjectController& object);
    void HearModule(BaseObjectController& object);
    void OnActivityRemoved(std::string_view tag, bool isCompleted);
    void OnModulePickup();
    void OnObjectRemoved(ObjectController& removed) { PlaceUnplacedBuildings(&removed); }
    void OnModulePlaced() { PlaceUnplacedBuildings(nullptr); }
    // looks again for places for buildings that had no room; `gone` no longer takes up room
    void PlaceUnplacedBuildings(const ObjectController* gone);
    void ShowBuildingsOfOtherDevice();
    // A new building that was ordered on the player's other device, which also finds a place for it.
    struct OtherDeviceBuilding {
        WeakRef<ModuleController> Module;
        // After this time, in seconds, this device finds a place for the building itself.
        double Until = 0;
    };
    void ResponseOnInitialDataLoaded(bool isFullData);
    const Ref<BaseController> mBase;
    WeakRef<BaseGround> mBaseGround;
    std::string mPlanetLook;
    std::vector<OtherDeviceBuilding> mOtherDeviceBuildings;
    // ids of buildings for which the player was already told that there is no room
    std::vector<std::string> mToldNoRoom;
};

}  // namespace qd
