// What stands around the messages of a stream: a length in front of each and, where both ends agreed on it, a flag
// byte that marks compressed ones.
#pragma once
#include <cstddef>
#include <string>
#include <string_view>

namespace qd {

// The most that a peer may send as one frame, and what that may inflate to.
struct FrameLimits {
    size_t Frame, Inflated;
};
inline constexpr FrameLimits GATEWAY_LIMITS{16 << 20, 64 << 20};
inline constexpr FrameLimits BATTLE_LIMITS{1 << 20, 8 << 20};
inline constexpr FrameLimits REPLAY_LIMITS{64 << 20, 256 << 20};

enum class Packing {
    PLAIN,
    FLAGGED,  // the first byte is 1 when a zlib stream follows, and anything else when the message itself does
};
enum class FrameResult {
    MESSAGE,
    INCOMPLETE,  // more bytes have to come
    DROPPED,     // this frame can't be unpacked; the next one can be read
    BROKEN,      // its length is none or beyond the limit, so nobody knows where the next one starts
};

// Cuts the first frame off a run of frames.
[[nodiscard]] FrameResult TakeFrame(std::string_view& rest, size_t limit, std::string_view& frame);

// False when the bytes are no whole zlib stream or inflate to more than the limit.
[[nodiscard]] bool Inflate(std::string_view compressed, size_t limit, std::string& inflated);

// Finds the message behind a flag byte: in `packed` itself, or in `inflated` when it was compressed.
[[nodiscard]] bool Unpack(std::string_view packed, size_t limit, std::string& inflated, std::string_view& message);

// Adds a message behind its flag byte, compressed when that makes it shorter. Client and server agreed that only the
// server does so.
void Pack(std::string_view message, std::string& to);

// Cuts received bytes into messages, however they were split on their way. A frame leaves the buffer before anybody
// reads its message, so a bad one can't block the next. One thread at a time.
class FrameReader {
public:
    explicit FrameReader(FrameLimits limits) : mLimits(limits) {}
    void Add(std::string_view bytes);
    // The message's bytes stay valid until the next call.
    [[nodiscard]] FrameResult Next(Packing packing, std::string_view& message);
    size_t Waiting() const { return mBytes.size() - mRead; }  // bytes that no message has used yet
private:
    const FrameLimits mLimits;
    std::string mBytes, mInflated;
    size_t mRead = 0;
    bool mBroken = false;
};

}  // namespace qd
