/*
 * Feeds hand-made datagrams to the assembler and checks which call hands back a joined message.
 * Scripted steps cover order, copies, age and the wrap of the sequence number; a simulated network
 * with loss and delay then repeats this in bulk. Both build their input with Datagram and expect
 * Add to return true only for the fragment that completes a message.
 */
#include "Game/Comms/Combat/DatagramAssembler.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {
namespace {

constexpr uint8_t LAST = UDPHeader::LAST_FRAGMENT;

// The cast cuts seqNum to 16 bits, so message 65536 carries the same number as message 0 and
// callers can pass a plain counter.
std::string Datagram(int seqNum, int partNum, int flags, std::string_view body) {
    std::string datagram;
    UDPHeader{static_cast<uint16_t>(seqNum), static_cast<uint8_t>(partNum), static_cast<uint8_t>(flags)}.AppendTo(
        datagram);
    return datagram += body;
}

}  // namespace

TEST(DatagramAssembler, JoinsFragmentsToMessages) {
    struct Step {
        int SeqNum, PartNum, Flags;
        // An empty Message means that Add must return false and leave the output empty.
        std::string_view Body, Message;
    };

    const struct {
        std::string_view Name;
        std::vector<Step> Steps;
    } ROWS[] = {
        // clang-format off
        {"one datagram with a whole message, which arrives twice", {{3, 0, LAST, "a", "a"}, {3, 0, LAST, "a", ""}}},
        {"the last fragment comes first", {{1, 1, LAST, "b", ""}, {1, 0, 0, "a", "ab"}, {1, 1, LAST, "b", ""}}},
        {"fragments of two messages are mixed", {{1, 0, 0, "a", ""}, {2, 0, 0, "c", ""}, {2, 1, LAST, "d", "cd"}, {1, 1, LAST, "b", "ab"}}},
        {"fragments with numbers after the last one are ignored", {{1, 2, 0, "x", ""}, {1, 1, LAST, "b", ""}, {1, 3, 0, "y", ""}, {1, 0, 0, "a", "ab"}}},
        {"an empty fragment", {{1, 0, 0, "a", ""}, {1, 1, 0, "", ""}, {1, 2, LAST, "c", "ac"}}},
        {"fragments that are too old are dropped", {{2, 0, 0, "c", ""}, {1, 0, 0, "a", ""}, {6, 0, LAST, "f", "f"}, {1, 1, LAST, "b", ""}, {2, 1, LAST, "d", "cd"}}},
        {"the sequence number jumps ahead", {{1, 0, 0, "a", ""}, {20, 0, LAST, "t", "t"}, {19, 0, LAST, "s", ""}, {21, 0, LAST, "u", "u"}}},
        {"sequence numbers start again at 0", {{65534, 0, 0, "a", ""}, {0, 0, LAST, "c", "c"}, {65534, 1, LAST, "b", "ab"}, {1, 0, LAST, "d", "d"}, {65533, 0, LAST, "z", ""}}},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        DatagramAssembler window;
        for (const Step& step : row.Steps) {
            // Fresh for each step, so text left by an earlier message can't hide a wrong result.
            std::string message;
            EXPECT_EQ(
                window.Add(Datagram(step.SeqNum, step.PartNum, step.Flags, step.Body), message), !step.Message.empty())
                << row.Name << ": " << step.Body;
            EXPECT_EQ(message, step.Message) << row.Name;
        }
    }
    std::string message;
    EXPECT_FALSE(DatagramAssembler().Add("abc", message))
        << "a datagram that is shorter than its header must be refused";
}

// On a bad network, a fifth of the datagrams is lost, some arrive twice, and all arrive up to three places late.
TEST(DatagramAssembler, ReturnsEachCompleteMessageOnceOnABadNetwork) {
    constexpr int COUNT = 70'000;  // more messages than there are different sequence numbers
    // The fixed seed gives the same traffic in each run, so a failure can be repeated.
    std::mt19937 random(7);
    const auto chance = [&](int percent) { return static_cast<int>(random() % 100) < percent; };

    struct Sent {
        double Time;
        std::string Bytes;
    };

    std::vector<Sent> sent;
    std::vector<int> expected(COUNT, 1), got(COUNT);
    for (int i = 0; i < COUNT; ++i) {
        const int parts = 1 + static_cast<int>(random() % 3);
        for (int part = 0; part < parts; ++part) {
            // One lost part spoils the whole message, but its other parts are still sent. Times
            // are i plus at most 2.999, so message 10 can fall behind 12 but not behind 13.
            if (chance(20)) expected[i] = 0;
            else
                for (int copies = chance(10) ? 2 : 1; copies > 0; --copies)
                    sent.push_back({i + random() % 3000 / 1000.0,
                        Datagram(i, part, part == parts - 1 ? LAST : 0,
                            std::to_string(i) + "." + std::to_string(part) + ";")});
        }
    }
    std::ranges::stable_sort(sent, {}, &Sent::Time);

    DatagramAssembler window;
    std::string message;
    for (const Sent& datagram : sent)
        if (window.Add(datagram.Bytes, message)) {
            // Reads the digits up to the first dot. The body holds the full counter, which tells
            // 65536 from 0.
            const int i = std::stoi(message);
            ++got[i];
            std::string whole;
            for (int part = 0; whole.size() < message.size(); ++part)
                whole += std::to_string(i) + "." + std::to_string(part) + ";";
            ASSERT_EQ(message, whole);
        }
    int missing = 0;
    for (int i = 0; i < COUNT; ++i) {
        // Fails both for a message that lost a part and for a second delivery of a complete one.
        ASSERT_LE(got[i], expected[i]) << i;
        missing += expected[i] - got[i];
    }
    EXPECT_LT(missing, COUNT / 1000) << "late messages may be dropped only if four sequence numbers in a row were lost";
}

}  // namespace qd
