/*
 * Checks that a FrameReader yields the same messages no matter where a stream of bytes is cut.
 * Frame and Packed build the streams, Read feeds them to a reader in pieces of random size and
 * turns the results into a short text, and the test compares that text for several piece sizes.
 * The messages "pack" and "plain" inside a stream switch the packing, so the switch is also tested
 * with later frames already waiting in the reader.
 */
#include "Platform/Base/Random.h"
#include "QDProto/Framing.h"
#include <gtest/gtest.h>

namespace qd {

static std::string Packed(std::string_view message) {
    std::string bytes;
    Pack(message, bytes);
    return bytes;
}

// Puts the length before the body, seven bits to a byte with the lowest first; the high bit means
// that more bytes follow. A length of 300 becomes AC 02: its low seven bits are 2C, plus 80, and
// 300 >> 7 is 2.
static std::string Frame(const std::string& body) {
    std::string frame;
    size_t length = body.size();
    for (; length > 0x7F; length >>= 7) frame += static_cast<char>(length | 0x80);
    return frame + static_cast<char>(length) + body;
}

// The cases go one beyond each number: a frame that announces 1001 bytes ends the reading, but a
// message that unpacks to 5001 is merely ignored.
constexpr FrameLimits SMALL{1000, 5000};

// Reads a stream that arrives in pieces of up to `piece` bytes. In the result, "-" is a message that was ignored, and
// "!" the end.
static std::string Read(std::string_view stream, size_t piece, Random& random) {
    FrameReader reader(SMALL);
    Packing packing = Packing::PLAIN;
    std::string all;
    while (!stream.empty()) {
        const size_t count = std::min(stream.size(), 1 + random.Next() % piece);
        reader.Add(stream.substr(0, count));
        stream.remove_prefix(count);
        std::string_view message;
        for (FrameResult result; (result = reader.Next(packing, message)) != FrameResult::INCOMPLETE;) {
            if (result == FrameResult::BROKEN) return all + '!';
            all.append("[").append(result == FrameResult::MESSAGE ? message : "-").append("]");
            // Has to happen before the next call of Next, since the following frame may already be
            // in the reader and is packed in the new way.
            if (message == "pack") packing = Packing::FLAGGED;
            if (message == "plain") packing = Packing::PLAIN;
        }
    }
    // The number of bytes left over includes the length of an unfinished frame: "\5bc" leaves 3.
    return all + std::to_string(reader.Waiting());
}

TEST(Framing, FindsTheSameMessagesHoweverTheBytesAreSplit) {
    const std::string large(300, 'x'), packed = Packed(large), bomb = Packed(std::string(5001, 'x'));

    const struct {
        const char* Name;
        std::string Stream, Expected;
    } CASES[] = {
        {"nothing", "", "0"},
        {"an empty message", Frame(""), "[]0"},
        {"a length of two bytes", "\xAC\x02" + large, "[" + large + "]0"},
        {"half a length", Frame("a") + "\x80", "[a]1"},
        {"half a frame", Frame("a") + "\5bc", "[a]3"},
        {"the flag starts and ends inside the stream",
            Frame("pack") + Frame(packed) + Frame(Packed("ab")) + Frame('\0' + large) + Frame("\2two")
                + Frame("\3plain") + Frame("\1a"),
            "[pack][" + large + "][ab][" + large + "][two][plain][\1a]0"},
        {"bad frames between good ones",
            Frame("pack") + Frame("") + Frame("\1no zlib") + Frame(packed.substr(0, packed.size() - 5)) + Frame(bomb)
                + Frame("\2good"),
            "[pack][-][-][-][-][good]0"},
        {"a frame beyond the limit", Frame("a") + "\xE9\x07" + large, "[a]!"},
        {"a length without end", Frame("a") + std::string(6, '\x80'), "[a]!"},
        {"a length of 35 bits", std::string(4, '\x80') + '\x7F', "!"},
    };

    Random random(7);
    for (const auto& row : CASES)
        for (size_t piece : {size_t(1), size_t(10), size_t(200), row.Stream.size() + 1})
            for (int round = 0; round < 5; ++round)
                ASSERT_EQ(Read(row.Stream, piece, random), row.Expected) << row.Name << ", pieces of " << piece;
}

}  // namespace qd
