#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include "Tests/Lib/Engine/Comms/GatewayScript.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

using proto::ActionHandler, proto::Actions;
using Server = TlsServer::Connection;
using Certificate = TlsServer::Certificate;

// Everything that a session gets to hear of its gateway, a line each.
class Session : public Disposable {
public:
    explicit Session(std::vector<int> ports, std::string_view host = "localhost", std::string_view ip = "") {
        SetRootCertificates(TlsServer::RootCertificate());
        CommsEvents::OnCommsDisconnection.Add<&Session::HearLoss>(this);
        Gateway->OnConnected.Add<&Session::HearConnected>(this);
        Gateway->OnAuthenticated.Add<&Session::HearLogin>(this);
        Gateway->OnErrorResponse.Add<&Session::HearError>(this);
        Gateway->OnActionEvent.Add<&Session::HearAction>(this);
        Gateway->ConnectToServer(ip, host, std::move(ports));
    }
    // One frame after the other until it is so, for at most ten seconds. The clock goes on while it is told to.
    bool RunUntil(const std::function<bool()>& isDone, const std::function<bool()>& clockRuns = [] { return false; }) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!isDone() && std::chrono::steady_clock::now() < end) {
            if (clockRuns()) mClock.Advance(0.25);
            Network::LookAtClock();
            MainThread::RunPosted();
            Gateway->Update();
            EndFrame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return isDone();
    }
    bool Has(std::string_view text) const { return Heard.find(text) != std::string::npos; }
    void End() {
        CommsEvents::OnCommsDisconnection.RemoveAll(this);
        Gateway->Dispose();
        EndFrame();
    }
    std::string Heard;
    const Ref<GatewayConnection> Gateway = New<GatewayConnection>();
private:
    void HearLoss(std::string_view message, std::string_view code) { Heard += fmt::format("{}: {}\n", code, message); }
    void HearConnected() { Heard += "connected\n"; }
    void HearLogin(const proto::AuthenticationResponse& response) { Heard += fmt::format("login {}\n", *response.authenticated); }
    void HearError(proto::ErrorCodes, std::string_view message) { Heard += fmt::format("error {}\n", message); }
    void HearAction(const proto::Action& action) {
        if (action.actionId == 666) throw std::runtime_error("a handler's own fault");
        Heard += fmt::format("action {} {}\n", *action.actionId, *action.payload);
    }
    Clock::Manual mClock;
};

void Listen(Server& connection) { while (!connection.Read().empty()) {} }
void Serve(Server& connection) {
    GatewayScript script(connection);
    proto::Action action;
    while (script.Next(action)) {}
}
std::string LongFrame(size_t length) {                  // only its beginning
    std::string frame;
    for (; length > 127; length >>= 7) frame += static_cast<char>(length | 128);
    return frame + static_cast<char>(length) + "xyz";
}

}  // namespace

// What is wrong with a server before its first answer costs its port alone, and with no other left there is one notice.
TEST(Gateway, GoesOnToTheNextPort) {
    const struct { const char* Name; TlsServer::Service Service; Certificate Shown = Certificate::GOOD; } ROWS[] = {
        {"silent", Listen},
        {"slow", [](Server& connection) { while (connection.Write("\x7f")) std::this_thread::sleep_for(std::chrono::milliseconds(1)); }},
        {"closes", [](Server&) {}},
        {"resets", [](Server& connection) { connection.Reset(); }},
        {"closes inside a message", [](Server& connection) { connection.Read(); connection.Write(Pong().substr(0, 2)); }},
        {"a message of 2 GB", [](Server& connection) { connection.Write(LongFrame(2u << 30)); Listen(connection); }},
        {"no messages", [](Server& connection) { connection.Write("\x05HTTP/1.1 400 Bad Request\r\n\r\n"); Listen(connection); }},
        {"another host", Serve, Certificate::WRONG_HOST},
        {"expired", Serve, Certificate::EXPIRED},
    };
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        std::atomic<bool> isFirstGone = false, clockRuns = true;
        TlsServer bad([&](Server& connection) { row.Service(connection); isFirstGone = true; }, row.Shown);
        TlsServer good(Serve);
        {
            auto session = New<Session>(std::vector{bad.Port(), good.Port()});
            const bool needsClock = row.Service.target<void (*)(Server&)>() || row.Name == std::string_view("slow");
            EXPECT_TRUE(session->RunUntil([&] { return !session->Heard.empty(); }, [&] { return needsClock && row.Shown == Certificate::GOOD && !isFirstGone; }));
            EXPECT_EQ(session->Heard, "connected\n");
            EXPECT_EQ(session->Gateway->ConnectionDetails(), fmt::format("[localhost][127.0.0.1][{}]", good.Port()));
            session->End();
        }
        auto session = New<Session>(std::vector{bad.Port()});
        EXPECT_TRUE(session->RunUntil([&] { return !session->Heard.empty(); }, [&] { return true; }));
        for (int i = 0; i < 100; ++i) session->RunUntil([&, frames = 0]() mutable { return ++frames > 1; }, [] { return true; });
        EXPECT_EQ(session->Heard, "dc: GatewayConnection. Connection failed\n");
        session->End();
    }
}

}  // namespace qd
