/*
 * Cuts a byte stream into frames and unpacks their contents. FrameReader::Add appends received
 * bytes, and Next takes one frame through TakeFrame and, if the stream has flag bytes, passes it
 * to Unpack, which calls Inflate for compressed data. The views from Next point into the reader's
 * own buffers, so they have to be used before the next Add or Next. Pack writes the flagged form
 * that Unpack reads, without the length in front.
 */
#include "QDProto/Framing.h"
#include <zlib.h>

namespace qd {

FrameResult TakeFrame(std::string_view& rest, size_t limit, std::string_view& frame) {
    uint64_t length = 0;
    for (size_t i = 0; i < rest.size(); ++i) {
        const auto byte = static_cast<uint8_t>(rest[i]);
        // Seven bits per byte, the lowest first: 0xAC 0x02 gives 44 + (2 << 7) = 300. Later bytes
        // can only raise the value, so a length above the limit is rejected at once.
        length |= static_cast<uint64_t>(byte & 0x7F) << (7 * i);
        if (length > limit) return FrameResult::BROKEN;
        if (byte < 0x80) {
            if (rest.size() - i - 1 < length) return FrameResult::INCOMPLETE;
            frame = rest.substr(i + 1, length);
            rest.remove_prefix(i + 1 + length);
            return FrameResult::MESSAGE;
        }
        if (i == 4) return FrameResult::BROKEN;
    }
    return FrameResult::INCOMPLETE;
}

// Initialising such a stream takes 40 KB, so each thread keeps its own.
struct InflateStream : z_stream {
    InflateStream() : z_stream() {
        if (inflateInit(this) != Z_OK) throw std::bad_alloc();
    }

    ~InflateStream() { inflateEnd(this); }
};

bool Inflate(std::string_view compressed, size_t limit, std::string& inflated) {
    static thread_local InflateStream stream;
    // The previous call on this thread may have stopped in the middle of its data.
    inflateReset(&stream);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(compressed.data()));
    stream.avail_in = static_cast<uInt>(compressed.size());
    inflated.clear();
    for (;;) {
        char piece[16 << 10];
        stream.next_out = reinterpret_cast<Bytef*>(piece);
        stream.avail_out = sizeof piece;
        // If the input ends too early, zlib can't make progress and returns Z_BUF_ERROR, which
        // ends the loop with false.
        const int result = inflate(&stream, Z_NO_FLUSH);
        const size_t count = sizeof piece - stream.avail_out;
        if ((result != Z_OK && result != Z_STREAM_END) || inflated.size() + count > limit) return false;
        inflated.append(piece, count);
        if (result == Z_STREAM_END) return true;
    }
}

bool Unpack(std::string_view packed, size_t limit, std::string& inflated, std::string_view& message) {
    if (packed.empty()) return false;
    message = packed.substr(1);
    if (packed[0] != 1) return true;
    if (!Inflate(message, limit, inflated)) return false;
    message = inflated;
    return true;
}

// The message mustn't refer to bytes in the target string, since resizing may move them. A message
// of 1000 bytes that compresses to 400 adds 401 bytes, and one that doesn't get shorter adds 1001.
void Pack(std::string_view message, std::string& to) {
    const size_t start = to.size();
    uLongf size = compressBound(message.size());
    to.resize(start + 1 + size);
    auto* const packed = reinterpret_cast<Bytef*>(to.data() + start + 1);
    const int result = compress(packed, &size, reinterpret_cast<const Bytef*>(message.data()), message.size());
    const bool isShorter = result == Z_OK && size < message.size();
    to.resize(start + 1 + (isShorter ? size : 0));
    to[start] = isShorter ? 1 : 0;
    if (!isShorter) to += message;
}

void FrameReader::Add(std::string_view bytes) {
    mBytes.erase(0, std::exchange(mRead, 0));
    if (!mBroken) mBytes += bytes;
}

FrameResult FrameReader::Next(Packing packing, std::string_view& message) {
    std::string_view rest = std::string_view(mBytes).substr(mRead);
    const FrameResult result = mBroken ? FrameResult::BROKEN : TakeFrame(rest, mLimits.Frame, message);
    mBroken = result == FrameResult::BROKEN;
    // The frame counts as read even if it can't be unpacked, so the next call goes on after it.
    mRead = mBytes.size() - rest.size();
    if (result != FrameResult::MESSAGE || packing == Packing::PLAIN) return result;
    return Unpack(message, mLimits.Inflated, mInflated, message) ? FrameResult::MESSAGE : FrameResult::DROPPED;
}

}  // namespace qd
