#pragma once
#include <string>
#include <string_view>

namespace qd {

// The client's side of a web socket. It only converts messages to bytes and back. The caller has the connection, and
// sends and receives the bytes.
class WebSocketCodec {
public:
    static constexpr size_t MAX_MESSAGE = 16 << 20, MAX_GREETING = 16 << 10;
    enum class Result {
        INCOMPLETE,
        OPEN,  // the server has accepted the web socket, so messages can be exchanged
        MESSAGE,
        CLOSED,
        BROKEN,  // the server has violated the protocol, or exceeded a limit
    };

    // Returns the request that must be sent first. It is empty if the host or the path has characters that aren't
    // allowed.
    std::string HandshakeRequest(std::string_view host, int port, std::string_view path);
    void Add(std::string_view bytes) { mReceived += bytes; }
    // Reads the next event from the received bytes. `answer` gets bytes that must be sent back, if there are any.
    [[nodiscard]] Result Next(std::string& message, std::string& answer);
    static std::string Wrap(std::string_view message) { return WrapAs(BINARY, message); }
private:
    enum Kind : uint8_t { MORE = 0, TEXT = 1, BINARY = 2, CLOSE = 8, PING = 9, PONG = 10 };
    static std::string WrapAs(Kind kind, std::string_view message);
    Result ReadGreeting();
    std::string mReceived, mMessage, mKey;
    bool mIsOpen = false, mIsWithinMessage = false;
};

}  // namespace qd
