#include "Game/UIControllers/CombatHUD/CardStrip.h"
#include <gtest/gtest.h>

namespace qd {

TEST(CardStrip, KeepsGroupsTogether) {
    const struct { std::vector<int> Groups; std::vector<std::pair<int, std::vector<size_t>>> Runs; } rows[] = {
        {{}, {}},
        {{-1, -1, -1}, {{0, {0}}, {1, {1}}, {2, {2}}}},
        {{2, 0, 2, 0}, {{2, {0, 2}}, {0, {1, 3}}}},
        {{1, -1, 6}, {{1, {0, 1}}, {2, {2}}}},
        {{0, 0, 0, 0, 0, 0, 0, 0}, {{0, {0, 1, 2, 3, 4, 5}}}},
    };
    for (const auto& row : rows) {
        std::vector<std::pair<int, std::vector<size_t>>> runs;
        const CardStrip strip(row.Groups);
        for (const CardStrip::Run& run : strip.Runs()) runs.emplace_back(run.Group, run.Ships);
        EXPECT_EQ(runs, row.Runs);
    }
}

}  // namespace qd
