/*
 * Checks that a weapon's arc, given in degrees relative to its ship, becomes unit vectors and a
 * cosine in the world, with the ship's rotation in radians added.
 */
#include "Lib/Core/Utils/FireArc.h"
#include <gtest/gtest.h>

namespace qd {

TEST(FireArc, RotatesWithTheShip) {
    constexpr float HALF = 0.70710678f, QUARTER_TURN = 1.57079633f;

    // Arc is the whole opening, so 90 gives the cosine of 45 degrees, and the left edge lies at
    // the smaller angle. A full circle ignores direction and rotation: its middle is (1, 0) and
    // both edges meet at (-1, 0).
    const struct {
        const char* Name;
        float Arc, Direction, Rotation, CosA;
        Vector2 Middle, Left, Right;
    } ROWS[] = {
        {"ahead", 90, 0, 0, HALF, {1, 0}, {HALF, -HALF}, {HALF, HALF}},
        {"astern", 90, 180, 0, HALF, {-1, 0}, {-HALF, HALF}, {-HALF, -HALF}},
        {"on a ship that has turned", 90, 0, QUARTER_TURN, HALF, {0, 1}, {HALF, HALF}, {-HALF, HALF}},
        {"a line", 0, 90, 0, 1, {0, 1}, {0, 1}, {0, 1}},
        {"all around, whatever else is said", 360, 90, 1, -1, {1, 0}, {-1, 0}, {-1, 0}},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const FireArc arc = FireArc::Of({.Position = {10, 20}, .Rotation = row.Rotation, .Radius = 5},
            {.Arc = row.Arc, .Direction = row.Direction, .RangeMin = 30, .RangeMax = 400});
        EXPECT_NEAR(arc.CosHalfAngle, row.CosA, 1e-6);
        EXPECT_LT(
            distance(arc.Direction, row.Middle) + distance(arc.LeftEdge, row.Left) + distance(arc.RightEdge, row.Right),
            1e-5);
        EXPECT_EQ(arc.Center, Vector2(10, 20));
        EXPECT_EQ(arc.OwnerRadius + arc.MinRange + arc.MaxRange, 435);
    }
}

}  // namespace qd
