#include "Game/Comms/Combat/BattleStateBuffer.h"
#include "Game/Comms/Combat/UDPStats.h"
#include "QDProto/Codec.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {
namespace {

struct Shown {                                          // of one state
    int Frame = 0;
    bool IsFull = false;
    int Version = -1;
    std::string Log = {};
};

std::string Frame(const Shown& shown, Packing packing) {
    comms::BattleState state;
    state.frameNum = shown.Frame;
    if (shown.IsFull) state.isfullstate = true;
    if (shown.Version >= 0) state.version = static_cast<uint32_t>(shown.Version);
    if (!shown.Log.empty()) state.battleLog = shown.Log;
    std::string message, packed;
    EXPECT_TRUE(Encode(state, message));
    if (packing == Packing::PLAIN) packed = message;
    else Pack(message, packed);
    EXPECT_LT(packed.size(), 0x80u * 0x80u);
    std::string frame;
    if (packed.size() >= 0x80) frame += static_cast<char>((packed.size() & 0x7F) | 0x80);
    return (frame += static_cast<char>(packed.size() >= 0x80 ? packed.size() >> 7 : packed.size())) += packed;
}

std::string Take(BattleStateBuffer& buffer) {
    BattleStateBuffer::States states;
    buffer.TakeAll(states);
    std::string frames;
    for (const auto& state : states) frames += std::to_string(state->frameNum) + (state->isfullstate ? "f " : " ");
    return frames;
}

}  // namespace

TEST(BattleStateBuffer, ReadsAStreamHoweverItIsSplit) {
    constexpr auto PLAIN = Packing::PLAIN, FLAGGED = Packing::FLAGGED;
    const std::string broken = "\x03" "abc";
    const std::string stream = Frame({1}, PLAIN) + broken + broken + Frame({2, false, 3}, PLAIN)       // from now on with a flag
        + Frame({3}, FLAGGED) + Frame({4, false, -1, std::string(2000, 'x')}, FLAGGED) + broken + Frame({5, false, 0}, FLAGGED)
        + Frame({6}, PLAIN);
    constexpr std::string_view EXPECTED = "1 2 3 4 5 6 ";

    std::mt19937 random(3);
    for (size_t longest : {stream.size(), size_t{1}, size_t{7}, size_t{500}}) {
        BattleStateBuffer buffer;
        for (std::string_view rest = stream; !rest.empty();) {
            const size_t count = longest == stream.size() ? longest : 1 + random() % longest;
            ASSERT_TRUE(buffer.AddBytes(rest.substr(0, count)));
            rest.remove_prefix(std::min(rest.size(), count));
        }
        EXPECT_EQ(Take(buffer), EXPECTED) << "pieces of up to " << longest;
    }
    BattleStateBuffer buffer;
    EXPECT_FALSE(buffer.AddBytes(broken + broken + broken + Frame({1}, PLAIN))) << "who speaks another language";
    EXPECT_FALSE(BattleStateBuffer().AddBytes("\xFF\xFF\xFF\x7F")) << "a frame beyond the limit";
}

TEST(BattleStateBuffer, OrdersStates) {
    const struct { std::string_view Name; std::vector<Shown> States; std::string_view Expected; } ROWS[] = {
        {"an old change is dropped", {{10}, {11}, {9}, {11}}, "10 11 11 "},
        {"not when it ends the battle", {{10}, {11}, {9, false, -1, "won"}}, "10 11 9 "},
        {"a whole state goes first", {{10}, {11}, {5, true}}, "5f 10 11 "},
        {"two whole ones keep their order", {{10}, {5, true}, {6, true}, {11}}, "5f 6f 10 11 "},
    };
    for (const auto& row : ROWS) {
        BattleStateBuffer buffer;
        std::string stream;
        for (const Shown& state : row.States) stream += Frame(state, Packing::PLAIN);
        ASSERT_TRUE(buffer.AddBytes(stream));
        EXPECT_EQ(buffer.Count(), static_cast<size_t>(std::ranges::count(row.Expected, ' ')));
        EXPECT_EQ(Take(buffer), row.Expected) << row.Name;
    }
}

TEST(UDPStats, CountsLossesOfTheBattleAlone) {
    const struct { std::string_view Name; std::vector<int> Frames; uint32_t Skipped, OutOfOrder; int Last; } ROWS[] = {
        {"countdown", {-3, -2, -1, 0, 1, 2}, 0, 0, 2},
        {"joined later", {500, 501}, 0, 0, 501},
        {"two lost, one late", {0, 1, 4, 3, 5}, 2, 1, 5},
        {"the lowest number there is", {std::numeric_limits<int>::min(), 0}, 0, 0, 0},
    };
    for (const auto& row : ROWS) {
        UDPStats stats;
        comms::client::UDPPing ping;
        double now = 100;
        EXPECT_FALSE(stats.TakePing(now, 0.5, ping)) << "before the first frame";
        for (int frame : row.Frames) stats.Add(frame, now += 0.05);
        EXPECT_FALSE(stats.TakePing(100.5, 0.5, ping)) << row.Name;
        ASSERT_TRUE(stats.TakePing(100.6, 0.5, ping)) << row.Name;
        EXPECT_EQ(ping.skipped, row.Skipped) << row.Name;
        EXPECT_EQ(ping.outOfOrder, row.OutOfOrder) << row.Name;
        EXPECT_EQ(ping.lastFrameNum, row.Last) << row.Name;
        EXPECT_EQ(ping.pingNum, 1u);
        ASSERT_TRUE(stats.TakePing(now + 2, 0.5, ping));
        EXPECT_EQ(ping.skipped, 0u);
        ASSERT_TRUE(stats.TakePing(now + 3, 0.5, ping));
        EXPECT_EQ(ping.maxUpdateDeltaTime, 3000u) << "while nothing comes, the gap grows";
    }
}

}  // namespace qd
