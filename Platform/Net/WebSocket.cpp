#include "Platform/Net/WebSocket.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Text.h"
#include <openssl/rand.h>
#include <openssl/sha.h>

namespace qd {

std::string WebSocketCodec::HandshakeRequest(std::string_view host, int port, std::string_view path) {
    // With other characters, a host or path could add lines to the request.
    auto isPlain = [](char c) { return c > ' ' && c < '\x7f'; };
    if (host.empty() || !path.starts_with('/') || !std::ranges::all_of(host, isPlain)
        || !std::ranges::all_of(path, isPlain))
        return {};
    char key[16];
    RAND_bytes(reinterpret_cast<unsigned char*>(key), sizeof key);
    mKey = ToBase64({key, sizeof key});
    return fmt::format(
        "GET {} HTTP/1.1\r\nHost: {}:{}\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Key: {}\r\nSec-WebSocket-Version: 13\r\n\r\n",
        path, host, port, mKey);
}

WebSocketCodec::Result WebSocketCodec::ReadGreeting() {
    const size_t end = mReceived.find("\r\n\r\n");
    if (end == mReceived.npos) return mReceived.size() > MAX_GREETING ? Result::BROKEN : Result::INCOMPLETE;
    const std::string known = mKey + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";  // the protocol defines this text
    unsigned char hash[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(known.data()), known.size(), hash);
    const std::string expected = ToBase64({reinterpret_cast<const char*>(hash), sizeof hash});

    bool isAccepted = false;
    for (std::string_view line : Split(std::string_view(mReceived).substr(0, end), '\n')) {
        constexpr std::string_view NAME = "Sec-WebSocket-Accept:";
        if (!EqualIgnoringCase(line.substr(0, NAME.size()), NAME)) continue;
        line.remove_prefix(std::min(line.size(), line.find_first_not_of(' ', NAME.size())));
        isAccepted = line.substr(0, line.find_first_of(" \r")) == expected;
    }
    if (!isAccepted || !mReceived.starts_with("HTTP/1.1 101")) return Result::BROKEN;
    mReceived.erase(0, end + 4);
    mIsOpen = true;
    return Result::OPEN;
}

WebSocketCodec::Result WebSocketCodec::Next(std::string& message, std::string& answer) {
    if (!mIsOpen) return ReadGreeting();
    for (;;) {
        auto byte = [this](size_t place) { return static_cast<uint8_t>(mReceived[place]); };
        if (mReceived.size() < 2) return Result::INCOMPLETE;
        const bool isLast = byte(0) & 128;
        const Kind kind = static_cast<Kind>(byte(0) & 15);
        // The highest bit of this byte says whether the message is masked. It must be 0, since servers don't mask their
        // messages.
        uint64_t size = byte(1);
        size_t more = 0;
        if (size == 126) more = 2;
        else if (size == 127) more = 8;
        if (size > 127 || byte(0) & 0x70) return Result::BROKEN;
        if (mReceived.size() < 2 + more) return Result::INCOMPLETE;
        if (more) size = 0;
        for (size_t i = 0; i < more; ++i) size = size << 8 | byte(2 + i);
        const bool isControl = kind >= CLOSE;
        if (isControl ? !isLast || size > 125 || kind > PONG
                      : kind > BINARY || (kind == MORE) != mIsWithinMessage || size > MAX_MESSAGE - mMessage.size())
            return Result::BROKEN;
        if (mReceived.size() < 2 + more + size) return Result::INCOMPLETE;
        const std::string body = mReceived.substr(2 + more, size);
        mReceived.erase(0, 2 + more + size);

        if (kind == CLOSE) return answer += WrapAs(CLOSE, std::string_view(body).substr(0, 2)), Result::CLOSED;
        if (kind == PING) answer += WrapAs(PONG, body);
        if (isControl) continue;
        mMessage += body;
        mIsWithinMessage = !isLast;
        if (!isLast) continue;
        message = std::exchange(mMessage, {});
        return Result::MESSAGE;
    }
}

// Masks a message, as the protocol requires of clients. Otherwise, a proxy on the way to the server could take the
// message for another request.
std::string WebSocketCodec::WrapAs(Kind kind, std::string_view message) {
    std::string frame(1, static_cast<char>(128 | kind));
    size_t size = message.size();
    size_t more = 0;  // the number of further bytes for a size that doesn't fit into one byte
    if (message.size() >= 65536) {
        size = 127;
        more = 8;
    } else if (message.size() >= 126) {
        size = 126;
        more = 2;
    }
    frame += static_cast<char>(128 | size);
    for (size_t i = more; i-- > 0;) frame += static_cast<char>(message.size() >> 8 * i);
    unsigned char mask[4];
    RAND_bytes(mask, sizeof mask);
    frame.append(reinterpret_cast<const char*>(mask), sizeof mask);
    for (size_t i = 0; i < message.size(); ++i) frame += static_cast<char>(message[i] ^ mask[i % 4]);
    return frame;
}

}  // namespace qd
