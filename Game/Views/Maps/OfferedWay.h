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

// Shows, before an order, the way from the selected fleet to what the open menu is about, how long it takes, and a ring
// around an empty place. The map's view owns and updates it.
class OfferedWay : public Disposable {
public:
    explicit OfferedWay(MetaView& view);
    void Dispose() override;
    void Update(float dt);
    // Where a point of the way is seen: `part` is 0 at its beginning and 1 at its end. Nothing: no way is offered.
    std::optional<Vector2> At(float part) const;
private:
    void ShowRoute();
    void Draw(const Entity* begin, const Entity* end, const Vector2& from, const Vector2& to);
    std::optional<Vector2> Place() const;  // the empty or bookmarked place whose menu is open
    void ShowRing();
    void FindPlaceForTime();
    struct TimePlace {
        float Part = 0.5f;  // of the way
        MapChip::Side Side = MapChip::Side::BELOW;
        bool IsAtTarget = false;  // the time stands beside the target, not beside the way
        float Along = 0;          // units from the middle of that side
    };
    Vector2 PlaceOf(const TimePlace& time) const;
    void FindTimeOf(const ProxyFleet& fleet, const Vector2& from, const Vector2& to);
    void ShowTimeOf(const ProxyFleet& fleet, const Vector2& from, const Vector2& to);
    MetaView& mView;  // which owns this
    const Ref<MapRoute> mRoute = New<MapRoute>("routes");
    Ref<MapChip> mWayTime;
    Ref<MapRing> mPlaceRing;
    std::vector<Vector2> mPlaces;
    std::optional<TimePlace> mTimeAt;  // nothing: there is no room for the time
    std::optional<Vector2> mTimedTo;   // the end of the way in the last frame
    std::vector<Rect> mCovered;
    bool mMaySend = false;  // whether the selected fleet can be sent, renewed five times a second
};

}  // namespace qd
