#include "Game/Utils/PowerGrid.h"
#include "Platform/Base/Text.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <map>

namespace qd {
namespace {

// Finds the power lines in a drawing of a base. "O" is the bridge, other letters are buildings, and "#" is an obstacle.
std::string FindLines(std::string_view drawing, int poweredDistance) {
    std::map<char, Rect> areas;
    std::vector<Vector2> obstacles;
    float y = 0;
    for (std::string_view row : Split(drawing, '/')) {
        for (size_t i = 0; i < row.size(); ++i) {
            const auto x = static_cast<float>(i);
            if (row[i] == '#') obstacles.emplace_back(x + 0.5f, y + 0.5f);
            if (!std::isalpha(row[i])) continue;
            Rect& area = areas.try_emplace(row[i], Rect{x, y, 1, 1}).first->second;
            area = Rect::Between(min(area.Min(), Vector2(x, y)), max(area.Max(), Vector2(x + 1, y + 1)));
        }
        ++y;
    }
    std::vector<PowerGrid::Module> modules;
    for (const auto& [letter, area] : areas)
        modules.push_back({area, letter == 'O' ? PowerGrid::Role::CENTRE : PowerGrid::Role::CONSUMER});
    const IsoCartXForms iso(10, 45);
    std::string text;
    for (const PowerGrid::Line& line : PowerGrid::FindLines(modules, obstacles, poweredDistance, iso))
        for (const Vector2& point : {line.Start, line.End}) {
            const Vector2 cell = round(iso.isoToCart(point) / 10.f * 2.f) / 2.f;
            text += ToText(cell.x) + "," + ToText(cell.y) + (point == line.Start ? "-" : " ");
        }
    return text;
}

}  // namespace

TEST(PowerGrid, ConnectsNearbyBuildingsByTheShortestFreeLines) {
    static constexpr struct {
        const char* Name;
        const char* Drawing;
        const char* Lines;
        int Distance = 2;
    } ROWS[] = {
        {"one cell apart", "O.a", "1,0.5-2,0.5 "},
        {"adjacent buildings need no line, but pass the power on", "Oa.b", "2,0.5-3,0.5 "},
        {"the distance is too long", "O..a", ""},
        {"a larger distance is allowed", "O..a", "1,0.5-3,0.5 ", 3},
        {"the line is blocked", "O#a", ""},
        {"one row is blocked, the other one is free", "O#aa/O.aa", "1,1.5-2,1.5 "},
        {"two blocked cells lie in one row", "O##aa/O..aa", "1,1.5-3,1.5 ", 3},
        {"around a corner", "O./.a", "0.5,1-1,1.5 "},
        {"one way around the corner is blocked", "O./#a", "1,0.5-1.5,1 "},
        {"both ways around the corner are blocked", "O#/#a", ""},
        {"lines must not form a circle", "O.a/.../b.c", "1,0.5-2,0.5 0.5,1-0.5,2 1,2.5-2,2.5 "},
        {"a longer way leads around a blocked line", "O#a/.../b.c", "0.5,1-0.5,2 1,2.5-2,2.5 2.5,2-2.5,1 "},
    };

    for (const auto& row : ROWS) EXPECT_EQ(FindLines(row.Drawing, row.Distance), row.Lines) << row.Name;
    const CapturedLog log;
    EXPECT_EQ(FindLines("a.b", 2), "");
    EXPECT_NE(log.Lines().find("Failed to power some buildings"), std::string::npos);
}

TEST(PowerGrid, FindsTheCellsAroundPoweredBuildings) {
    const PowerGrid::Module modules[] = {{{0, 0, 1, 1}, PowerGrid::Role::CENTRE},
        {{2, 0, 1, 1}, PowerGrid::Role::CONSUMER}, {{8, 0, 1, 1}, PowerGrid::Role::CONSUMER}};
    std::string rows = "....../....../....../....../....../......";
    for (const Vector2& cell : PowerGrid::FindPoweredCells(modules, 6, 2))
        rows[static_cast<size_t>(cell.y * 7 + cell.x)] = '#';
    EXPECT_EQ(rows, "#####./####../#.#.../....../....../......");
}

TEST(PowerGrid, KnowsWhichEndOfALineABuildingHides) {
    const PowerGrid::Module modules[] = {{{2, 2, 1, 1}, PowerGrid::Role::CENTRE}, {{4, 2, 1, 1}}, {{0, 2, 1, 1}}};
    std::string hidden;
    for (const auto& line : PowerGrid::FindLines(modules, {}, 2, IsoCartXForms(10, 45))) {
        if (line.IsStartHidden) hidden += "start ";
        if (line.IsEndHidden) hidden += "end ";
        hidden += "| ";
    }
    EXPECT_EQ(hidden, "start | end | ");
}

}  // namespace qd
