#include "Game/Utils/BuildingConnections.h"
#include <gtest/gtest.h>

namespace qd {

TEST(BuildingConnections, DependOnThePositionsOfBuildings) {
    using Kind = BuildingConnections::Kind;
    using Cells = std::vector<Vector2>;

    const struct {
        const char* Name;
        Kind What;
        Cells At;
        std::vector<BuildingConnections::Pair> Links;
    } ROWS[] = {
        {"neighbours", Kind::GROWN, {{0, 0}, {1, 0}}, {{2, 1}}},
        {"neighbours by wire", Kind::WIRED, {{0, 0}, {1, 0}}, {}},
        {"corner to corner", Kind::GROWN, {{0, 0}, {1, 1}}, {{2, 1}}},
        {"four cells apart", Kind::GROWN, {{0, 0}, {4, 0}}, {{2, 1}}},
        {"five cells apart", Kind::GROWN, {{0, 0}, {5, 0}}, {}},
        {"a wire runs straight", Kind::WIRED, {{0, 0}, {3, 0}, {3, 2}}, {{2, 1}, {3, 2}}},
        {"the nearest ones of two groups", Kind::GROWN, {{0, 0}, {1, 0}, {4, 0}, {5, 0}}, {{2, 1}, {4, 3}, {3, 2}}},
        {"no buildings", Kind::GROWN, {}, {}},
    };

    for (const auto& row : ROWS) {
        std::vector<BuildingConnections::Building> buildings;
        for (const Vector2& cell : row.At)
            buildings.push_back({static_cast<uint32_t>(buildings.size() + 1), cell, {1, 1}});
        EXPECT_EQ(BuildingConnections::Find(buildings, row.What), row.Links) << row.Name;
    }
}

}  // namespace qd
