#include "Game/UIControllers/DeepSpace/ChartLayout.h"
#include <fmt/format.h>
#include <glm/trigonometric.hpp>
#include <gtest/gtest.h>

namespace qd {

// Returns "ID:RADIUS@ANGLE" for each sector except the player's own.
static std::string PlacesOf(const std::map<int, int>& parents) {
    std::string text;
    for (const auto& [id, place] : ChartLayout::Of(parents)) {
        const float angle = glm::degrees(std::atan2(place.y, place.x));
        if (id != ChartLayout::HOME)
            text += fmt::format("{}:{:.0f}@{:.0f} ", id, length(place), angle < -0.5f ? angle + 360 : std::abs(angle));
    }
    return text;
}

TEST(ChartLayout, PlacesSectorsOnRingsAroundTheHomeSector) {
    const struct {
        const char* Name;
        std::map<int, int> Parents;
        std::string_view Places;
    } ROWS[] = {
        {"no sectors", {}, ""},
        {"one sector", {{7, 0}}, "7:200@0 "},
        {"three sectors", {{7, 0}, {8, 0}, {9, 0}}, "7:200@0 8:200@120 9:200@240 "},
        {"a branch", {{7, 0}, {8, 7}, {9, 7}}, "7:200@0 8:400@330 9:400@30 "},
        {"two branches", {{1, 0}, {2, 0}, {3, 1}, {4, 2}}, "1:200@0 2:200@180 3:400@0 4:400@180 "},
        {"a long branch", {{1, 0}, {2, 1}, {3, 2}, {4, 3}}, "1:200@0 2:400@0 3:650@0 4:900@0 "},
        {"sectors that aren't connected", {{1, 0}, {2, 5}, {3, 4}, {4, 3}}, "1:200@0 "},
    };

    for (const auto& row : ROWS) EXPECT_EQ(PlacesOf(row.Parents), row.Places) << row.Name;
}

TEST(ChartLayout, BranchesDoNotOverlap) {
    std::map<int, int> parents;
    for (int i = 1; i <= 6; ++i) parents[i] = 0, parents[10 * i] = i, parents[10 * i + 1] = i, parents[10 * i + 2] = i;
    const ChartLayout::Places places = ChartLayout::Of(parents);
    for (const auto& [id, place] : places)
        for (const auto& [other, there] : places)
            EXPECT_GT(id == other ? 1000 : length(place - there), 100) << id << " and " << other;
}

// On every screen, all sectors must be visible without overlapping, and no line may cross the name of another sector.
TEST(ChartLayout, FitsAnyScreenWithoutCoveringNames) {
    const std::map<int, int> charts[] = {
        {{6, 0}, {8, 6}, {9, 0}, {10, 0}, {11, 10}},          // the sectors of the local server
        {{6, 0}, {7, 6}, {8, 6}, {9, 0}, {10, 0}, {11, 10}},  // the same with a sector that exists only at times
        {{6, 0}},
    };
    for (const Vector2& room : {Vector2(764, 516), Vector2(968, 516), Vector2(1105, 516)})
        for (const auto& parents : charts) {
            const ChartLayout::Places places = ChartLayout::Fill(parents, room);
            Vector2 low(0), high(0);
            for (const auto& [id, place] : places) low = min(low, place), high = max(high, place);
            EXPECT_LE(high.x - low.x, room.x + 1) << parents.size();
            EXPECT_LE(high.y - low.y, room.y + 1) << parents.size();
            for (const auto& [id, place] : places)
                for (const auto& [other, there] : places)
                    EXPECT_TRUE(id == other || std::abs(place.x - there.x) > 130 || std::abs(place.y - there.y) > 130)
                        << id << " and " << other << " of " << parents.size() << " in " << room.x;
        }
}

// A sector's name lies below it, where y is smaller.
TEST(ChartLayout, LinesEndBeforeTheNamesOfSectors) {
    const auto named = [](float x, float y) { return ChartLayout::Named{{x, y}, {x - 70, y - 110, 140, 50}}; };
    const auto here = named(0, 0), there = named(0, 400), beside = named(400, 0);
    const auto [fromHere, toThere] = ChartLayout::LinkBetween(here, there);
    EXPECT_EQ(fromHere, here.Place) << "a line upwards must begin at the sector";
    EXPECT_EQ(toThere.y, 290) << "a line from below must end under the sector's name";
    const auto [back, down] = ChartLayout::LinkBetween(there, here);
    EXPECT_EQ(back.y, 290);
    EXPECT_EQ(down, here.Place);
    EXPECT_EQ(ChartLayout::LinkBetween(here, beside), std::pair(here.Place, beside.Place));
}

}  // namespace qd
