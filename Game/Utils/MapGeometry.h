#pragma once
#include "Game/Utils/MetaUtils.h"
#include <cmath>

namespace qd {

// The geometry of one map: its size, and the distances on it. Positions go from 0 to the size. The map of a planet is a
// ring: an object that leaves it on one side comes back on the other side.
class MapGeometry {
public:
    MapGeometry() = default;  // for a map whose size isn't known yet
    MapGeometry(int mapId, Vector2 size) : mSize(size), mIsSector(MetaUtils::IsSectorMap(mapId)) {}

    const Vector2& Size() const { return mSize; }
    bool Contains(Vector2 place) const {
        return place.x >= 0 && place.x <= mSize.x && place.y >= 0 && place.y <= mSize.y;
    }

    // The signed distance along x. On a planet's map, this is the shorter way around the ring.
    float ShortestWayX(float from, float to) const {
        const float way = to - from, half = mSize.x / 2;
        if (mIsSector || !(half > 0)) return way;
        const float rest = std::fmod(way, mSize.x);
        if (rest > half) return rest - mSize.x;
        return rest < -half ? rest + mSize.x : rest;
    }
    Vector2 ShortestWay(Vector2 from, Vector2 to) const { return {ShortestWayX(from.x, to.x), to.y - from.y}; }
    // The same position with an x inside the map. On a planet's map, x may have gone beyond one side.
    Vector2 Wrapped(Vector2 place) const {
        if (mIsSector || !(mSize.x > 0) || (place.x >= 0 && place.x < mSize.x)) return place;
        const float x = std::fmod(place.x, mSize.x);
        return {x < 0 ? x + mSize.x : x, place.y};
    }
    // The distance that decides which object is the nearest. On a planet's map only x counts.
    float Distance(Vector2 from, Vector2 to) const {
        return mIsSector ? std::hypot(to.x - from.x, to.y - from.y) : std::abs(ShortestWayX(from.x, to.x));
    }

    // The coordinates that players see and type.
    Vector2 ToUserCoord(Vector2 place) const {
        return mIsSector ? MetaUtils::SectorToUserCoord(place, mSize.y)
                         : MetaUtils::PlanetToUserCoord(place, mSize.x, mSize.y);
    }
    Vector2 FromUserCoord(Vector2 coord) const {
        return mIsSector ? MetaUtils::UserToSectorCoord(coord, mSize.y)
                         : MetaUtils::UserToPlanetCoord(coord, mSize.x, mSize.y);
    }
private:
    Vector2 mSize{};
    bool mIsSector = true;
};

}  // namespace qd
