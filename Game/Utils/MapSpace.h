#pragma once
#include "Game/Utils/MetaUtils.h"
#include <cmath>

namespace qd {

// The room of one map: its size, what lies in it, and how far things are from each other. Positions run from 0 to the
// size. A planet's map goes round: what leaves it at one side comes back at the other.
class MapSpace {
public:
    MapSpace() = default;  // for a map whose size the server hasn't told yet
    MapSpace(int mapId, Vector2 size) : mSize(size), mIsSector(MetaUtils::IsSectorMap(mapId)) {}

    const Vector2& Size() const { return mSize; }
    bool Contains(Vector2 place) const {
        return place.x >= 0 && place.x <= mSize.x && place.y >= 0 && place.y <= mSize.y;
    }

    // The way along x, with its sign: round a planet the shorter one.
    float WayX(float from, float to) const {
        const float way = to - from, half = mSize.x / 2;
        if (mIsSector || !(half > 0)) return way;
        const float rest = std::fmod(way, mSize.x);
        if (rest > half) return rest - mSize.x;
        return rest < -half ? rest + mSize.x : rest;
    }
    Vector2 Way(Vector2 from, Vector2 to) const { return {WayX(from.x, to.x), to.y - from.y}; }
    // The same place, with an x on the map: whoever flies round a planet comes back at the other side.
    Vector2 Wrapped(Vector2 place) const {
        if (mIsSector || !(mSize.x > 0) || (place.x >= 0 && place.x < mSize.x)) return place;
        const float x = std::fmod(place.x, mSize.x);
        return {x < 0 ? x + mSize.x : x, place.y};
    }
    // The distance by which the nearest object is found. Round a planet only x counts, since its maps are flat rings.
    float Distance(Vector2 from, Vector2 to) const {
        return mIsSector ? std::hypot(to.x - from.x, to.y - from.y) : std::abs(WayX(from.x, to.x));
    }

    // Coordinates as players read and write them.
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
