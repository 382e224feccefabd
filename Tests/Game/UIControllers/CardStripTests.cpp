#include "Game/UIControllers/CombatHUD/CardStrip.h"
#include "Platform/Base/Random.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <map>

namespace qd {

using Runs = std::vector<std::pair<int, std::vector<size_t>>>;

static Runs RunsOf(const CardStrip& strip) {
    Runs runs;
    for (const CardStrip::Run& run : strip.Runs()) runs.emplace_back(run.Group, run.Ships);
    return runs;
}

TEST(CardStrip, KeepsGroupsTogether) {
    const struct {
        std::vector<int> Groups;
        Runs Expected;
    } rows[] = {
        {{}, {}},
        {{-1, -1, -1}, {{0, {0}}, {1, {1}}, {2, {2}}}},
        {{2, 0, 2, 0}, {{2, {0, 2}}, {0, {1, 3}}}},
        {{1, -1, 6}, {{1, {0, 1}}, {2, {2}}}},
        {{0, 0, 0, 0, 0, 0, 0, 0}, {{0, {0, 1, 2, 3, 4, 5}}}},
    };

    for (const auto& row : rows) EXPECT_EQ(RunsOf(CardStrip(row.Groups)), row.Expected);
}

TEST(CardStrip, ADroppedCardJoinsTheGroupAtItsPlace) {
    using Aim = CardStrip::DropTarget;

    const struct {
        std::vector<int> Groups;
        size_t Card;
        Aim Where;
        Runs Expected;
    } rows[] = {
        // clang-format off
        // in a group of its own, the card keeps its number
        {{0, 1, 2}, 2, {.Place = 1}, {{0, {0}}, {2, {2}}, {1, {1}}}},
        {{0, 1, 2}, 2, {.Place = 1, .Onto = 0}, {{0, {0, 2}}, {1, {1}}}},
        {{0, 1, 2}, 2, {.Place = 0, .Onto = 0}, {{0, {2, 0}}, {1, {1}}}},
        {{0, 0, 1}, 2, {.Place = 1}, {{0, {0, 2, 1}}}},  // between two cards of one group
        {{0, 0, 0}, 1, {.Place = 2}, {{0, {0, 2}}, {1, {1}}}},  // leaves its group and gets the first free one
        {{0, 0, 1, 1}, 0, {.Place = 3, .Onto = 3}, {{0, {1}}, {1, {2, 3, 0}}}},
        // clang-format on
    };

    for (const auto& row : rows) {
        CardStrip strip(row.Groups);
        strip.Put(row.Card, row.Where);
        EXPECT_EQ(RunsOf(strip), row.Expected) << row.Card << " to " << row.Where.Place;
    }
}

// Moves cards at random. Each card must always be in exactly one group, and the cards of a group must lie side by side.
TEST(CardStrip, GroupsStayTogetherAfterRandomMoves) {
    Random random(7);
    for (int round = 0; round < 200; ++round) {
        const int count = random.Range(1, CardStrip::GROUPS + 1);
        std::vector<int> groups;  // the group of each ship
        for (int i = 0; i < count; ++i) groups.push_back(random.Range(0, CardStrip::GROUPS));
        CardStrip strip(groups);
        for (int step = 0; step < 30; ++step) {
            const auto ship = static_cast<size_t>(random.Range(0, count)),
                       other = static_cast<size_t>(random.Range(0, count));
            const int group = random.Range(0, CardStrip::GROUPS);
            switch (random.Range(0, 3)) {
                case 0: {
                    CardStrip::DropTarget aim{.Place = static_cast<size_t>(random.Range(0, count))};
                    if (random.Range(0, 2) && other != ship) aim.Onto = other;
                    const std::optional<int> joined = strip.GroupAt(ship, aim);
                    strip.Put(ship, aim);
                    const bool isAlone = std::ranges::count(groups, groups[ship]) == 1;
                    if (joined) groups[ship] = *joined;
                    else if (!isAlone) {  // the first group that is free
                        int free = 0;
                        while (std::ranges::find(groups, free) != groups.end()) ++free;
                        groups[ship] = free;
                    }
                    break;
                }
                case 1: strip.AddToGroup(ship, group), groups[ship] = group; break;
                default: {
                    const std::vector<size_t> chosen{ship};
                    strip.MakeGroup(chosen, group);
                    EXPECT_EQ(strip.ShipsOf(group), chosen);
                    for (size_t i = 0; i < groups.size(); ++i) groups[i] = strip.GroupOf(i);
                }
            }
            std::map<int, int> runs;
            size_t cards = 0;
            for (const CardStrip::Run& run : strip.Runs()) ++runs[run.Group], cards += run.Ships.size();
            ASSERT_EQ(cards, groups.size());
            for (const auto& [number, times] : runs)
                ASSERT_EQ(times, 1) << "group " << number << " lies in several places";
            for (size_t i = 0; i < groups.size(); ++i)
                ASSERT_EQ(strip.GroupOf(i), groups[i]) << i << " after step " << step << " of round " << round;
            const int next = strip.NextGroup(groups[ship], 1);
            ASSERT_EQ(strip.NextGroup(next, -1), groups[ship]);
        }
    }
}

}  // namespace qd
