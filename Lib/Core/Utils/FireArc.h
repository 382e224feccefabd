#pragma once
#include "Platform/Math/Vector.h"

namespace qd {

// The area that a weapon can hit, in server units: a part of a ring around the weapon's owner, by default the whole
// ring. Angles count from the x axis towards the y axis.
struct FireArc {
    struct Owner {
        Vector2 Position;
        float Rotation, Radius;  // the rotation in radians
    };
    struct Weapon {
        // in degrees: the width of the arc, and the direction of its middle, relative to the owner
        float Arc = 360, Direction = 0;
        float RangeMin = 0, RangeMax = 0;
    };
    static FireArc Of(const Owner& owner, const Weapon& weapon);

    Vector2 Center{};
    float OwnerRadius = 0, MinRange = 0, MaxRange = 0;
    float CosHalfAngle = -1;
    Vector2 Direction{1, 0};  // the middle of the arc
    // the directions of both edges of the arc; equal if the weapon reaches all around
    Vector2 LeftEdge{-1, 0}, RightEdge{-1, 0};
    bool HasEdges() const { return LeftEdge != RightEdge; }
};

}  // namespace qd
