/*
 * Answers a web socket handshake by hashing the client's key together with the protocol's fixed
 * text; the request must contain the key's header in exactly this spelling.
 */
#pragma once
#include <openssl/evp.h>
#include <openssl/sha.h>
#include <string>
#include <string_view>

namespace qd {

// Returns a server's answer to a request for a web socket.
inline std::string WebSocketAnswer(std::string_view request) {
    const std::string known = std::string(request.substr(request.find("Sec-WebSocket-Key: ") + 19, 24))
        + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    // The 20 bytes of the hash become 28 characters and a null, which fit into 40.
    unsigned char hash[SHA_DIGEST_LENGTH], text[40];
    SHA1(reinterpret_cast<const unsigned char*>(known.data()), known.size(), hash);
    EVP_EncodeBlock(text, hash, sizeof hash);
    return "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nsec-websocket-accept: "
        + std::string(reinterpret_cast<char*>(text)) + "\r\n\r\n";
}

}  // namespace qd
