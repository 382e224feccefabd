/*
 * Checks where a line crosses the outline of a hull, given as fractions of the way from its start
 * to its end. One table covers a round ship and a building with straight sides, with lines that
 * hit, miss, end too early or begin inside.
 */
#include "Game/Utils/HullShape.h"
#include <gtest/gtest.h>

namespace qd {

TEST(HullShape, FindsWhereALineEntersAndLeavesIt) {
    // Ahead and Aside reach from the middle to the edge. Along the ship that is 30 of 200 on
    // either side of 0.5, so 0.35 to 0.65. The building has corners at the middle plus or minus
    // both vectors, here x = 20 and 180, so 0.1 to 0.9.
    const HullShape ship{.Middle = {100, 0}, .Ahead = {30, 30}, .Aside = {-10, 10}},
        building{.Middle = {100, 0}, .Ahead = {40, 20}, .Aside = {40, -20}, .IsRound = false};
    const struct {
        const char* Name;
        const HullShape& Shape;
        Vector2 From, To;
        float In, Out;  // where the line enters and leaves the hull; 2 if it misses the hull
    } ROWS[] = {
        {"along a ship", ship, {0, -100}, {200, 100}, 0.35f, 0.65f},
        {"across a ship", ship, {0, 100}, {200, -100}, 0.45f, 0.55f},
        {"beside a ship", ship, {0, -30}, {200, 170}, 2, 2},
        {"a line that ends before the ship", ship, {0, -100}, {60, -40}, 2, 2},
        {"from inside a ship", ship, {100, 0}, {200, 100}, 0, 0.3f},
        {"from corner to corner of a building", building, {0, 0}, {200, 0}, 0.1f, 0.9f},
        {"along one side of a building", building, {0, -70}, {200, 30}, 0.4f, 0.8f},
        {"past the corner of a building", building, {0, 30}, {100, 50}, 2, 2},
        {"a line without length", ship, {0, 0}, {0, 0}, 2, 2},
    };
    for (const auto& row : ROWS) {
        const std::optional<HullShape::Crossing> found = row.Shape.Cross(row.From, row.To);
        ASSERT_EQ(found.has_value(), row.In < 2) << row.Name;
        if (!found) continue;
        EXPECT_NEAR(found->In, row.In, 0.001f) << row.Name;
        EXPECT_NEAR(found->Out, row.Out, 0.001f) << row.Name;
    }
}

}  // namespace qd
