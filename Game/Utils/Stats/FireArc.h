#pragma once
#include "Lib/Core/Math/MathUtils.h"
#include "Platform/Math/Vector.h"
#include <cmath>

namespace qd {

// Where a weapon can fire: a part of the ring between its two ranges. In the battle's coordinates; angles count from
// the x axis towards the y axis.
struct FireArc {
    struct Owner {  // the ship that carries it
        Vector2 Position;
        float Rotation, Radius;  // in radians
    };
    struct Weapon {
        float Arc = 360, Direction = 0;  // degrees: how wide, and where to, seen from the owner
        float RangeMin = 0, RangeMax = 0;
    };
    FireArc(const Owner& owner, const Weapon& weapon)
        : Position(owner.Position), OwnerRadius(owner.Radius), MinRange(weapon.RangeMin), MaxRange(weapon.RangeMax) {
        if (weapon.Arc >= 360) return;  // all around
        const float half = MathUtils::ToRadians(weapon.Arc) * 0.5f,
                    middle = owner.Rotation + MathUtils::ToRadians(weapon.Direction);
        const auto towards = [](float angle) { return Vector2(std::cos(angle), std::sin(angle)); };
        CosA = std::cos(half);
        Direction = towards(middle);
        LeftEdge = towards(middle - half);
        RightEdge = towards(middle + half);
    }

    Vector2 Position;
    float CosA = -1;  // of half the arc
    Vector2 Direction{1, 0}, LeftEdge{-1, 0}, RightEdge{-1, 0};
    float OwnerRadius = 0, MinRange = 0, MaxRange = 0;
};

}  // namespace qd
