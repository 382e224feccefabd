#pragma once
#include <string>
#include <string_view>

namespace qd {

// The client's half of a web socket, without the stream that carries it: bytes come in, messages go out.
class WebSocketCodec {
public:
    static constexpr size_t MAX_MESSAGE = 16 << 20, MAX_GREETING = 16 << 10;
    enum class Result {
        INCOMPLETE,  // more bytes have to come
        OPEN,        // the server has agreed; from now on there are messages
        MESSAGE,
        CLOSED,  // the server has said goodbye
        BROKEN,  // the server doesn't keep to the protocol, or to the limits
    };

    // The request that asks for a web socket, to be sent first. Empty when the host or the path can't be a part of one.
    std::string Greeting(std::string_view host, int port, std::string_view path);
    void Add(std::string_view bytes) { mReceived += bytes; }
    // Reads what comes next, and adds to `answer` what the protocol wants sent back.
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
