/*
 * Works out the sector that a weapon covers from the place and rotation of its owner. The weapon's
 * angles are in degrees and are converted, while the owner's rotation is already in radians.
 */
#include "Lib/Core/Utils/FireArc.h"
#include "Lib/Core/Math/MathUtils.h"
#include <cmath>

namespace qd {

FireArc FireArc::Of(const Owner& owner, const Weapon& weapon) {
    FireArc arc{.Center = owner.Position,
        .OwnerRadius = owner.Radius,
        .MinRange = weapon.RangeMin,
        .MaxRange = weapon.RangeMax};
    // A full circle has no edges, so the fields for the angle and the directions keep their
    // defaults.
    if (weapon.Arc >= 360) return arc;
    // An arc of 90 degrees gives a half of 45 degrees, so the edges lie 45 degrees to either side
    // of the middle and the cosine is about 0.707.
    const float half = MathUtils::ToRadians(weapon.Arc) * 0.5f,
                middle = owner.Rotation + MathUtils::ToRadians(weapon.Direction);
    const auto towards = [](float angle) { return Vector2(std::cos(angle), std::sin(angle)); };
    arc.CosHalfAngle = std::cos(half);
    arc.Direction = towards(middle);
    arc.LeftEdge = towards(middle - half);
    arc.RightEdge = towards(middle + half);
    return arc;
}

}  // namespace qd
