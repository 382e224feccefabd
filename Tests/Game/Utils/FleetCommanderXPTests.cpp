/*
 * Checks how total experience maps to fleet commander levels and how many hits a player can still
 * use. The level thresholds, the points for a hit and the scale for differing levels are written
 * first, because the functions under test don't take them as arguments.
 */
#include "Game/Data/GameState.h"
#include "Game/Utils/Stats/FleetCommanderXP.h"
#include "Lib/Engine/GameData/Context.h"
#include <gtest/gtest.h>

namespace qd::FleetCommanderXP {

TEST(FleetCommanderXP, GrowsWithEachHitUpToTheHighestLevel) {
    Context::Init();
    const auto definitions = New<GameState>();
    // Total points at which levels 1, 2 and 3 begin.
    definitions->Lists().FleetCommanderXpLevels = {0, 100, 300};
    const auto scale = New<FleetCommanderXPGainScaleData>();
    scale->levelDiffMin = 5, scale->levelDiffMax = 9, scale->xpScale = 0.53f;
    definitions->Lists().FleetCommanderXpGainScaleDatas = {scale};
    Context::Root().SetItem("global.vars.fleetCommanderXPGain", 100);

    // A total of 250 is level 2 with 250 - 100 = 150 of 200 points, and 300 - 250 = 50 remain. A
    // MaxLevel of -1 or 9 sets no lower limit than the list itself, while 2 stops the gain at
    // level 2.
    const struct {
        int64_t Total;
        int MaxLevel, Level;
        int64_t XP, LevelXP, Rest;
    } LEVELS[] = {
        {250, 3, 2, 150, 200, 50},
        {300, -1, 3, 0, 0, 0},
        {50, 9, 1, 50, 100, 250},
        {250, 2, 2, 0, 0, 0},
        {900, -1, 3, 0, 0, 0},
    };

    for (const auto& row : LEVELS) {
        const Level level = GetFleetCommanderLevelFromTotalXP(row.Total, row.MaxLevel);
        EXPECT_TRUE(level.Number == row.Level && level.XP == row.XP && level.LevelXP == row.LevelXP) << row.Total;
        EXPECT_EQ(GetFleetCommanderMaxXPGain(row.Total, row.MaxLevel), row.Rest) << row.Total;
    }

    // A Quantity of -1 means no limit: from 0 points, 3 hits of 100 reach 300. At 250 a hit is
    // accepted, since 50 of its 100 points are used. Target 6 differs from level 1 by 5, so a hit
    // gives 100 * 0.53 = 53.
    const struct {
        int Target, Quantity, Level;
        int64_t XP;
        int Count, EndLevel;
        int64_t EndXP;
        bool IsWorthIt;
    } HITS[] = {
        {1, -1, 1, 0, 3, 3, 300, true}, {1, 2, 1, 0, 2, 2, 200, true}, {1, 0, 1, 10, 0, 1, 10, true},
        {1, -1, 3, 300, 0, 3, 300, false}, {1, -1, 2, 250, 1, 3, 300, true},
        {1, -1, 2, 251, 0, 3, 300, false},  // at most half of the points are used, so this one isn't accepted
        {6, 1, 1, 0, 1, 1, 53, true},       // worth less, since the level differs
    };

    for (const auto& row : HITS) {
        const HitXPResult hits = GetFleetCommanderHitXPBonus(row.Target, row.Quantity, row.Level, row.XP);
        EXPECT_TRUE(hits.Count == row.Count && hits.EndLevel == row.EndLevel && hits.EndXP == row.EndXP)
            << row.Target << " " << row.XP << ": " << hits.Count;
        EXPECT_EQ(CanHaveFleetCommanderBonus(row.Target, row.Level, row.XP), row.IsWorthIt) << row.XP;
    }
}

}  // namespace qd::FleetCommanderXP
