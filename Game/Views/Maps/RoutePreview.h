#pragma once
#include "Game/Visual/MapChip.h"
#include "Game/Visual/MapRing.h"
#include "Game/Visual/MapRoute.h"
#include <optional>
#include <vector>

namespace qd {

class Entity;
class MetaView;
class ProxyFleet;

// While a menu is open on a map, shows the route on which the selected fleet would fly to the menu's target, and the
// flight time. An empty place gets a ring. The map's view owns and updates it.
class RoutePreview : public Disposable {
public:
    explicit RoutePreview(MetaView& view);
    void Dispose() override;
    void Update(float dt);
    // A point of the route as a position on the display, or nothing if no route is shown. `part` is 0 at the route's
    // start and 1 at its end.
    std::optional<Vector2> At(float part) const;
private:
    void ShowRoute();
    void Draw(const Entity* begin, const Entity* end, const Vector2& from, const Vector2& to);
    std::optional<Vector2> MenuPlace() const;
    void ShowRing();
    void FindPlaceForTime();
    struct TimePlace {      // where the flight time is shown
        float Part = 0.5f;  // the position on the route, from 0 at its start to 1 at its end
        MapChip::Side Side = MapChip::Side::BELOW;
        bool IsAtTarget = false;  // whether the text is beside the target, not beside the route
        // how far a text beside the target is moved up, down or sideways to a free place, in interface units
        float Along = 0;
    };
    Vector2 PlaceOf(const TimePlace& time) const;
    void FindFlightTime(const ProxyFleet& fleet, const Vector2& from, const Vector2& to);
    void ShowFlightTime(const ProxyFleet& fleet, const Vector2& from, const Vector2& to);
    MetaView& mView;
    const Ref<MapRoute> mRoute = New<MapRoute>("routes");
    Ref<MapChip> mTimeLabel;
    Ref<MapRing> mPlaceRing;
    std::vector<Vector2> mPlaces;
    std::optional<TimePlace> mTimePlace;  // nothing if there is no room for the time
    std::optional<Vector2> mLastEnd;
    std::vector<Rect> mCovered;
    bool mCanSend = false;  // whether the selected fleet can be sent; renewed five times a second
};

}  // namespace qd
