// Splits a stream into messages. Each message has its length in front. Some streams also have a flag byte after the
// length, which says whether the message is compressed.
#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace qd {

// The longest frame that a peer can send, and the longest message after it was unpacked, both in bytes. A frame is a
// message as it is sent.
struct FrameLimits {
    size_t Frame, Inflated;
};
inline constexpr FrameLimits GATEWAY_LIMITS{16 << 20, 64 << 20};
inline constexpr FrameLimits BATTLE_LIMITS{1 << 20, 8 << 20};
inline constexpr FrameLimits REPLAY_LIMITS{64 << 20, 256 << 20};

enum class Packing {
    PLAIN,
    // The first byte is 1 if the message is compressed with zlib. Any other value means that it isn't.
    FLAGGED,
};
enum class FrameResult {
    MESSAGE,
    INCOMPLETE,
    DROPPED,  // this frame can't be unpacked, but the next one can be read
    BROKEN,   // the length is invalid or above the limit, so the next frame can't be found
};

// Takes the first frame from `rest`, which then begins with the next one.
[[nodiscard]] FrameResult TakeFrame(std::string_view& rest, size_t limit, std::string_view& frame);

// Unpacks data that zlib has compressed. Returns false if it is incomplete or invalid, or if the result is longer than
// the limit.
[[nodiscard]] bool Inflate(std::string_view compressed, size_t limit, std::string& inflated);

// Reads a frame that begins with a flag byte. A compressed message is unpacked into `inflated`. `message` then refers
// to the bytes in `inflated` or in `packed`.
[[nodiscard]] bool Unpack(std::string_view packed, size_t limit, std::string& inflated, std::string_view& message);

// Appends a flag byte and a message. The message is compressed if that makes it shorter. Only servers send compressed
// messages.
void Pack(std::string_view message, std::string& to);

// Splits received bytes into messages, whatever the size of the pieces in which they arrive. Only one thread at a time
// can use a reader.
class FrameReader {
public:
    explicit FrameReader(FrameLimits limits) : mLimits(limits) {}
    void Add(std::string_view bytes);
    // `message` is valid until the next call.
    [[nodiscard]] FrameResult Next(Packing packing, std::string_view& message);
    // How many bytes haven't been read yet.
    size_t Waiting() const { return mBytes.size() - mRead; }
private:
    const FrameLimits mLimits;
    std::string mBytes, mInflated;
    size_t mRead = 0;
    bool mBroken = false;
};

}  // namespace qd
