/*
 * Checks what happens to battle states that arrive in the wrong order. The first test feeds pooled
 * states to a buffer in two batches and reads the frame numbers back, so a row can show how an
 * earlier take affects later states. The second feeds bare frame numbers and a made-up clock to
 * the statistics, then reads the counts from the ping they fill. Each row starts with fresh
 * objects, so none depends on another.
 */
#include "Game/Comms/Combat/BattleStateBuffer.h"
#include "Game/Comms/Combat/UDPStats.h"
#include "QDProto/BattleStatePool.h"
#include <gtest/gtest.h>

namespace qd {

TEST(BattleStateBuffer, SortsStatesByFrameAndDropsLateOnes) {
    enum Kind { CHANGE, WHOLE, LAST };

    struct Shown {
        int Frame;
        Kind What = CHANGE;
    };

    const struct {
        std::string_view Name;
        // Before is taken out of the buffer before States goes in. With 11 already taken, 9 is too
        // old, but a second 11 still passes.
        std::vector<Shown> Before, States;
        std::string_view Expected;
    } ROWS[] = {
        {"a state that is older than one already taken is dropped", {{10}, {11}}, {{9}, {11}, {12}}, "11 12 "},
        {"an old state that ends the battle is kept", {{10}, {11}}, {{12}, {9, LAST}}, "12 9 "},
        {"a late state is sorted in", {}, {{10}, {12}, {11}}, "10 11 12 "},
        {"a full state comes first", {}, {{10}, {11}, {5, WHOLE}}, "5 10 11 "},
        {"two full states keep their order", {}, {{10}, {5, WHOLE}, {6, WHOLE}, {11}}, "5 6 10 11 "},
    };

    for (const auto& row : ROWS) {
        BattleStateBuffer buffer;
        BattleStatePool pool;
        const auto add = [&](const std::vector<Shown>& states) {
            for (const Shown& shown : states) {
                const auto state = pool.Take();
                state->frameNum = shown.Frame;
                if (shown.What == WHOLE) state->isfullstate = true;
                // A battle log marks the end of the battle. Such a state isn't sorted in: 9 comes
                // out after 12.
                if (shown.What == LAST) state->battleLog = "won";
                buffer.Add(state);
            }
            std::string frames;
            for (const auto& state : buffer.TakeAll()) frames += std::to_string(state->frameNum) + " ";
            return frames;
        };
        add(row.Before);
        EXPECT_EQ(add(row.States), row.Expected) << row.Name;
    }
}

TEST(UDPStats, CountsLostStatesOnlyAfterTheCountdown) {
    const struct {
        std::string_view Name;
        std::vector<int> Frames;
        // In 0, 1, 4, 3, 5 the jump from 1 to 4 skips two; the 3 that follows counts as late and
        // doesn't lower Skipped.
        uint32_t Skipped, OutOfOrder;
        int Last;
    } ROWS[] = {
        {"a countdown", {-3, -2, -1, 0, 1, 2}, 0, 0, 2},
        {"the player joins later", {500, 501}, 0, 0, 501},
        {"two states are lost, one is late", {0, 1, 4, 3, 5}, 2, 1, 5},
        {"a state of the countdown is late", {0, 1, 2, -1, 3}, 0, 1, 3},
        {"the lowest possible number", {std::numeric_limits<int>::min(), 0}, 0, 0, 0},
    };

    for (const auto& row : ROWS) {
        UDPStats stats;
        comms::client::UDPPing ping;
        double now = 100;
        EXPECT_FALSE(stats.TakePing(now, 0.5, ping)) << "there is nothing to report before the first frame";
        for (int frame : row.Frames) stats.Add(frame, now += 0.05);
        // The first frame came at 100.05, so this is 0.45 s later and below the interval of 0.5;
        // 100.6 is above it.
        EXPECT_FALSE(stats.TakePing(100.5, 0.5, ping)) << row.Name;
        ASSERT_TRUE(stats.TakePing(100.6, 0.5, ping)) << row.Name;
        EXPECT_EQ(ping.skipped, row.Skipped) << row.Name;
        EXPECT_EQ(ping.outOfOrder, row.OutOfOrder) << row.Name;
        EXPECT_EQ(ping.lastFrameNum, row.Last) << row.Name;
        EXPECT_EQ(ping.pingNum, 1u);
        ASSERT_TRUE(stats.TakePing(now + 2, 0.5, ping));
        EXPECT_EQ(ping.skipped, 0u);
        ASSERT_TRUE(stats.TakePing(now + 3, 0.5, ping));
        EXPECT_EQ(ping.maxUpdateDeltaTime, 3000u) << "the longest gap must grow while no state arrives";
    }
}

}  // namespace qd
