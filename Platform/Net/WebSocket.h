#pragma once
#include <string>
#include <string_view>

namespace qd {

// The client's side of a web socket, without a stream: it gets the received bytes and returns messages.
class WebSocketCodec {
public:
    static constexpr size_t MAX_MESSAGE = 16 << 20, MAX_GREETING = 16 << 10;
    enum class Result {
        INCOMPLETE,  // more bytes are needed
        OPEN,        // the server has accepted; messages can follow from now on
        MESSAGE,
        CLOSED,  // the server has closed the web socket
        BROKEN,  // the server has violated the protocol or a limit
    };

    // Returns the request that asks for a web socket; it must be sent first. Empty if the host or the path has
    // characters that aren't allowed.
    std::string Greeting(std::string_view host, int port, std::string_view path);
    void Add(std::string_view bytes) { mReceived += bytes; }
    // Reads the next result. `answer` gets the bytes that the protocol requires as an answer.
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
