// Lets a test act as the server that accepts the game's connections.
#pragma once
#include "QDProto/Codec.h"
#include "QDProto/Gateway.h"
#include "Tests/Support/TlsServer.h"

namespace qd {

inline std::string Frame(
    proto::ActionHandler handler, int actionId, std::string_view payload = {}, uint64_t timestamp = 0) {
    proto::Action action;
    action.handler = handler;
    action.actionId = actionId;
    if (!payload.empty()) action.payload = payload;
    if (timestamp) action.timestamp = timestamp;
    std::string frame;
    return EncodeDelimited(action, frame) ? frame : throw std::logic_error("no such message");
}
template <wire::Message T> std::string GatewayFrame(proto::Actions id, const T& message) {
    std::string payload;
    return Encode(message, payload) ? Frame(proto::ActionHandler::GATEWAY, static_cast<int>(id), payload)
                                    : throw std::logic_error("no such message");
}
inline std::string Pong() { return Frame(proto::ActionHandler::GATEWAY, static_cast<int>(proto::Actions::PONG)); }

// The server's side of one connection.
class GatewayScript {
public:
    explicit GatewayScript(TlsServer::Connection& connection) : mConnection(connection) {}
    // Waits for the client's next message, and answers pings meanwhile. Returns false if the client has closed the
    // connection.
    bool Next(proto::Action& action) {
        for (;;) {
            while (DecodeDelimited(mReceived, Packing::PLAIN, action) == FrameResult::MESSAGE) {
                if (*action.handler != proto::ActionHandler::GATEWAY
                    || static_cast<proto::Actions>(*action.actionId) != proto::Actions::PING)
                    return true;
                mConnection.Write(Pong());
            }
            const std::string bytes = mConnection.Read();
            if (bytes.empty()) return false;
            mReceived.Add(bytes);
        }
    }
private:
    TlsServer::Connection& mConnection;
    FrameReader mReceived{GATEWAY_LIMITS};
};

}  // namespace qd
