#include "Platform/Base/Text.h"
#include "Platform/Net/WebSocket.h"
#include "Tests/Support/Fuzz.h"
#include "Tests/Support/WebSocketAnswer.h"

namespace qd {

// The first byte says how the others are cut into pieces. The result must be the same as for the whole input.
FUZZ(ReadWebSocket) {
    const std::string_view input(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    if (input.empty()) return;
    const auto read = [&](size_t piece) {
        WebSocketCodec codec;
        codec.Add(WebSocketAnswer(codec.HandshakeRequest("host", 443, "/")));
        std::string all, message, answer;
        for (size_t at = 1; at < input.size(); at += piece) {
            codec.Add(input.substr(at, piece));
            for (WebSocketCodec::Result result;
                (result = codec.Next(message, answer)) != WebSocketCodec::Result::INCOMPLETE;) {
                if (result == WebSocketCodec::Result::CLOSED || result == WebSocketCodec::Result::BROKEN)
                    return all + ToText(result);
                all.append(result == WebSocketCodec::Result::MESSAGE ? message : "open").append("|");
            }
        }
        return all;
    };
    if (read(1 + bytes[0] / 2) != read(input.size())) std::abort();
}

}  // namespace qd
