#pragma once
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/Views/CommonView.h"
#include "Game/Views/MenuShade.h"

namespace qd {

class MetaFleetController;
class FleetDrag;
class MapRoute;
class RoutePreview;
class PendingRoutes;
class ProxyFleet;
class FleetSpacing;

// Base of the views of sectors and planets. It shows a picture with a name for each object of the map, and handles the
// player's taps. While the view exists, the connection to the map stays open. Main thread.
class MetaView : public CommonView, public IMapView, public IShownMap {
public:
    static constexpr std::string_view PLACE_MENU = "EmptySpace", KEPT_MENU = "Bookmark";
    explicit MetaView(Ref<MetaConnectionHandle> connection);
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;
    void Dispose() override;
    bool IsMap() const override { return true; }
    static MetaView* Current() { return dynamic_cast<MetaView*>(ISceneView::Current()); }
    // moves the camera from where the player enters the map to its usual position
    Ref<Worker> DefaultSwitchWorker() override;
    void ShowPlace(Vector2 place);
    // sends the selected fleet to `target` or `place`; if it can't go there, a menu says why
    void Send(MetaObject* target, const Vector2& place);
    bool IsReady() const { return mIsReady; }        // true once the player sees the map
    void Arrive(std::optional<Vector2> place = {});  // moves the camera to this place, or to its usual position

    // ---- For the objects on the map ----

    MapLabels& Labels() override { return *mLabels; }
    SceneObject& Scene() const override;
    float InterfaceUnit() const override;
    float PictureScale() const override;
    bool ConsumeUsedPress() override;
    void BeginOrder(MetaFleet& fleet) override;
    Vector2 SeenMiddle() const;
    Vector2 CornerOfPicture() const;  // the corner in which the tabs of the fleets are
    void ForAllShown(const std::function<void(MetaObject&, const MetaObjectController&)>& use) const;
    MetaObject* FindTouched(const Vector2& screen) const;
    // the object or place of the open menu, or nothing if it is outside of the picture
    std::optional<LitSpot> MenuTargetSpot() const;
    // A point of the route to the open menu's target, as a position on the display, or nothing if no route is shown.
    // `part` is 0 at the route's start and 1 at its end.
    std::optional<Vector2> PointOfPreview(float part) const;
    // Fleets are shown flying around objects that don't move. This function moves points of a fleet's route to where
    // the fleet will be seen. `places` has the points in the order in which the fleet reaches them.
    void RouteAroundOthers(const MetaObject& shown, std::span<Vector2> places, const Vector2& end) const;
    void ShowRoute(MapRoute& route, const Vector2& from, const Vector2& to) const override;
    Vector2 ShortestWay(const Vector2& from, const Vector2& to) const override {
        return ShownController().Geometry().ShortestWay(from, to);
    }

    // ---- Fleets ----

    MetaController& ShownController() const override { return static_cast<MetaController&>(Controller()); }
    void Follow(MetaObjectController* object) override;
    void OnNoFleetSelected() override {}
    bool FindTarget(const FleetQuery& target) override;
    MetaFleetController* FindNearestTarget(const ProxyFleet* fleet, const FleetQuery& target) const;
    void ShowOrder(const ProxyFleet& fleet, Vector2 to) override;
    Vector2 HomePos() const override;
    MetaFleetController* FindFleet(const ProxyFleet& fleet) const;  // null if the fleet isn't on this map
    // where the fleet is seen, or where it enters this map
    std::optional<Vector2> PlaceOf(const ProxyFleet& fleet) const;

    bool OnSystemAction(ACTION_TYPE action) override;
    bool OnEmptySpaceAction(ACTION_TYPE action) override;
    bool OnLockRemoved() override;  // called when the input manager gives the input to another object
    // Lists the objects that a long press touches, if there are several.
    bool MultiObjectSelect() override;
protected:
    // How many straight lines draw a route. Some views show curved routes.
    virtual int SegmentCount(const Vector2& /*way*/) const { return 1; }
    // the player's planet, or their base on it; null if it isn't on this map
    virtual MetaObjectController* PlayersHomeOnMap() const = 0;
    // the place where fleets from the player's base enter the map, or null
    virtual MetaObjectController* Entrance() const { return PlayersHomeOnMap(); }
    // the place where this fleet enters from another map, or null
    virtual MetaObjectController* EntranceOf(const ProxyFleet& /*fleet*/) const { return Entrance(); }
    virtual Vector2 InitialCameraPosition() const = 0;
    const MetaFleetController* SelectedFleetOnMap() const;  // null if it isn't on this map
    // where fleets from the player's base enter the map, or else where the selected fleet is
    Vector2 EntryPosition() const;
    void BeginArrival();  // call it at the end of `Init`, once the camera has its zoom
    float InitialCameraZoom() const { return mZoom; }
private:
    friend RoutePreview;
    void OnViewReady() { mIsReady = true; }
    void OnNewControllerObject(MetaObjectController& object);
    void OnFleetControllerReady(MetaFleetController& fleet);
    void Load(MetaObjectController& object);
    void OnWorkBegun(std::string_view work);  // plays a sound when a building of the player's base begins work
    void OnWorkEnded(std::string_view work, bool isCompleted);
    void OnInitialDataLoaded() { ControllerDataLoaded(); }
    void OnMetaInstanceLoaded(Ref<Entity> entity, ObjectController& controller, MultiStageCallback* stage);
    void AddCovered(std::vector<Rect>& areas, const Vector2& aroundMenu) const;
    void AddRoutePreview(std::vector<Rect>& areas) const;
    static bool IsBehindDisplay(const Vector2& pixel, float around);
    void FindPointedAt();
    void MakeRoomForChosen();
    // the place of the menu's object, or nothing if the menu is closed or its object isn't on this map
    std::optional<LitSpot> PlaceOfMenu() const;
    void CloseMenuOutOfSight();
    void OpenMenuOf(const Vector2& place) const;
    bool SendSelected();
    const Ref<MetaConnectionHandle> mConnection;
    WeakRef<MapLabels> mLabels;
    WeakRef<Layer> mObjects;
    WeakRef<PendingRoutes> mPendingRoutes;
    WeakRef<FleetDrag> mDrag;
    WeakRef<RoutePreview> mRoutePreview;
    WeakRef<FleetSpacing> mFleetSpacing;
    WeakRef<Entity> mLastChosen;
    WeakRef<MetaObject> mPointedAt;
    // where the player pressed to open a list of objects; the end of this press doesn't count as a tap
    std::optional<Vector2> mUsedPress;
    float mZoom = 0;  // the player's own zoom
    bool mIsReady = false, mIsMenuInSight = false;
};

}  // namespace qd
