#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

// The area that a weapon can hit, in server coordinates: a ring around the ship or building that owns the weapon, or a
// part of that ring. Angles count from the x axis towards the y axis.
struct FireArc {
    struct Owner {
        Vector2 Position;
        float Rotation, Radius;  // `Rotation` is in radians
    };
    struct Weapon {
        // In degrees: the width of the area, and the direction of its middle relative to the owner's direction.
        float Arc = 360, Direction = 0;
        float RangeMin = 0, RangeMax = 0;
    };
    static FireArc Of(const Owner& owner, const Weapon& weapon);

    Vector2 Center{};
    float OwnerRadius = 0, MinRange = 0, MaxRange = 0;
    float CosHalfAngle = -1;
    Vector2 Direction{1, 0};
    // the directions of the area's two edges, which are equal if the weapon can fire all around
    Vector2 LeftEdge{-1, 0}, RightEdge{-1, 0};
    bool HasEdges() const { return LeftEdge != RightEdge; }
};

}  // namespace qd
