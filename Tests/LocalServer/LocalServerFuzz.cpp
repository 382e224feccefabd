#include "LocalServer/BattleSession.h"
#include "LocalServer/Fights/Battles.h"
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

// The same server is used for all inputs. No client connects to it.
server::LocalServer& Server() {
    // never destroyed, so that it exists longer than the network
    static const auto& server = *new Ref<server::LocalServer>([] {
        std::string problem;
        return server::LocalServer::Open({}, problem);
    }());
    return *server;
}

// Sends the server what a single client says.
template <class Session> void Tell(std::initializer_list<std::string_view> said) {
    Network::Run([&] {
        const auto stream = New<DeafStream>();
        Session session(Server());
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

// Gives a player's orders in a battle, which then goes on for a while.
FUZZ(LocalBattle) {
    std::string address;
    server::RunningBattle* battle = nullptr;
    Network::Run([&] {
        Server().GetBattles().Clear();
        battle = &Server().GetBattles().Make({});
        battle->Fight.Join({.Player = 1001},
            battle::ReadShips("2*HUL_REB_LBR_MET_02,LB_01:WEA_REB_HUL_GRA_01_01,SP_01:TAC_REB_HUL_REP_01"));
        battle->Fight.Join(
            {.Player = 1, .Side = 1}, battle::ReadShips("2*HUL_REB_CAR_MET_01,HA_01:WEA_REB_HUL_ALI_01_01"));
        address = battle->AddressFor(1001, "");
    });
    comms::client::Command join;
    join.connect.Make().battleId = address.substr(0, address.find('|'));
    join.connect.Make().battleUId = address.substr(address.find('|') + 1);
    std::string frame;
    (void)EncodeDelimited(join, frame);
    Tell<server::BattleSession>({frame, TextOf(bytes)});
    Network::Run([&] {
        for (int step = 0; step < 50; ++step) battle->Fight.Step();
    });
}

// Sends what a client could say after signing in: first as lines of text, then as a request whose name ends with the
// first line.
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
    Tell<server::GatewaySession>(
        {FrameOf(proto::ActionHandler::GATEWAY, static_cast<int>(proto::Actions::AUTHENTICATE), user),
            FrameOf(proto::ActionHandler::ORBIVANE, static_cast<int>(proto::OBActions::OB_BASE_MESSAGE), lines),
            FrameOf(proto::ActionHandler::ORBIVANE, static_cast<int>(proto::OBActions::OB_FRAMEWORK_API_MESSAGE),
                request)});
}

}  // namespace qd
