#include "LocalServer/GatewaySession.h"
#include "LocalServer/WebSession.h"
#include "QDProto/Codec.h"
#include "Tests/Support/Fuzz.h"

namespace qd {
namespace {

struct DeafStream : Stream {
    void Send(std::string_view) override {}
    void SetReading(bool) override {}
    void Close() override {}
    void Cut() override {}
};

// What one client says to a server that has no connection to others.
template <class Session> void Tell(std::initializer_list<std::string_view> said) {
    static const auto& server = *new Ref<server::LocalServer>([] {             // outlives the network
        std::string problem;
        return server::LocalServer::Open({}, problem);
    }());
    Network::Run([&] {
        const auto stream = New<DeafStream>();
        Session session(*server);
        session.OnOpen(*stream);
        for (std::string_view bytes : said) session.OnBytes(*stream, bytes);
    });
}

template <class Message> std::string FrameOf(proto::ActionHandler handler, int id, const Message& message) {
    std::string payload, frame;
    proto::Action action;
    action.handler = handler;
    action.actionId = id;
    if (Encode(message, payload)) action.payload = payload;
    (void)EncodeDelimited(action, frame);
    return frame;
}

}  // namespace

FUZZ(LocalGateway) { Tell<server::GatewaySession>({TextOf(bytes)}); }
FUZZ(LocalWebServer) { Tell<server::WebSession>({TextOf(bytes)}); }

// The same from one who has signed in: as lines, and as a request whose name ends with the first line.
FUZZ(LocalGatewayCommands) {
    const std::string_view text = TextOf(bytes);
    proto::UserInfo user;
    user.authType = "mockid";
    user.authData = "1000";
    proto::OBBaseMessage lines;
    lines.msg = text;
    proto::OBFrameworkApiMessage request;
    request.endpointId = text.substr(0, text.find('\n'));
    request.data = text.substr(std::min(text.size(), text.find('\n')));
    Tell<server::GatewaySession>({
        FrameOf(proto::ActionHandler::GATEWAY, static_cast<int>(proto::Actions::AUTHENTICATE), user),
        FrameOf(proto::ActionHandler::ORBIVANE, static_cast<int>(proto::OBActions::OB_BASE_MESSAGE), lines),
        FrameOf(proto::ActionHandler::ORBIVANE, static_cast<int>(proto::OBActions::OB_FRAMEWORK_API_MESSAGE), request)});
}

}  // namespace qd
