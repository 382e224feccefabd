#pragma once
#include "Platform/Math/Vector.h"
#include <cmath>
#include <numbers>

namespace qd {

// Shows a planet's map as a ring around the planet, which turns when the player scrolls sideways. The map's x axis runs
// around the planet, and places with a larger y are nearer to it. Places on the ring are measured from the planet's
// middle, and their y grows downwards.
struct RingProjection {
    static constexpr float TURN = 2 * std::numbers::pi_v<float>;
    Vector2 Size{1};   // the size of the map
    float Radius = 1;  // the radius of the ring's inner side; farther out, the map is stretched
    float Below = 0;   // the x coordinate that lies straight below the planet

    float Scale() const { return Radius * TURN / Size.x; }
    float Depth() const { return Size.y * Scale(); }
    float DistanceAt(float y) const { return Radius + (Size.y - y) * Scale(); }
    // In radians; positive angles lie on the right.
    float AngleAt(float x) const { return std::remainder((x - Below) / Size.x, 1.f) * TURN; }
    Vector2 Shown(Vector2 place) const {
        const float angle = AngleAt(place.x);
        return Vector2(std::sin(angle), std::cos(angle)) * DistanceAt(place.y);
    }
    Vector2 PlaceAt(Vector2 shown) const {  // the result's x always lies on the map
        const float turns = std::atan2(shown.x, shown.y) / TURN + Below / Size.x,
                    x = (turns - std::floor(turns)) * Size.x;
        return {x < Size.x ? x : 0, Size.y - (glm::length(shown) - Radius) / Scale()};
    }
};

}  // namespace qd
