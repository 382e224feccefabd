/*
 * Checks what the game hears from its gateway connection when servers work, fail or hang. Each
 * test starts TLS servers with a function that plays the server's part, makes a Session, and runs
 * it until an expected line appears. Where the session's whole text is compared, this also shows
 * that a failure was reported once and in the right order. Time comes from the fixture's clock,
 * which stands still unless a test lets it run, so a failure that needs no timeout must be noticed
 * without one.
 */
#include "Platform/Device/Preferences.h"
#include "Tests/Lib/Engine/Comms/GatewaySession.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {
namespace {

using proto::ActionHandler, proto::Actions;
using Server = TlsServer::Connection;
using Certificate = TlsServer::Certificate;

// Reads until the client closes the connection, and never answers, not even a ping.
void HearOut(Server& connection) {
    while (!connection.Read().empty()) {}
}

// Next answers the pings itself, so this server keeps a connection alive and ignores the other
// messages.
void Serve(Server& connection) {
    GatewayScript script(connection);
    proto::Action action;
    while (script.Next(action)) {}
}

// The length is written with seven bits in each byte, lowest first, and with the bit 128 set in
// all bytes but the last. So 100,000 becomes A0 8D 06, and 2u << 30 becomes four times 80 and then
// 08. Only three bytes of content follow, so a longer message stays incomplete.
std::string LongFrame(size_t length) {  // returns only the beginning of a long message
    std::string frame;
    for (; length > 127; length >>= 7) frame += static_cast<char>(length | 128);
    return frame + static_cast<char>(length) + "xyz";
}

class Gateway : public testing::Test {
protected:
    Gateway() { SetRootCertificates(TlsServer::RootCertificate()); }

    Clock::Manual clock;
};

}  // namespace

// If a server fails before its first answer, the client must try the next port. After the last port, it must report
// once that it can't connect.
TEST_F(Gateway, TriesTheNextPortIfOneFails) {
    // ClockRuns is set where only the passing of time can end the attempt. In the row "no
    // messages", the byte 5 makes "HTTP/" the first message. The "1" after it then counts as a
    // length of 49, but only 22 bytes follow, so the client waits for more. The other rows must be
    // noticed from the close, the reset, the length or the certificate alone.
    const struct {
        const char* Name;
        TlsServer::Service Service;
        Certificate Shown = Certificate::GOOD;
        bool ClockRuns = false;
    } ROWS[] = {
        // clang-format off
        {"silent", HearOut, Certificate::GOOD, true},
        {"slow", [](Server& connection) { while (connection.Write("\x7f")) std::this_thread::sleep_for(std::chrono::milliseconds(1)); }, Certificate::GOOD, true},
        {"closes", [](Server&) {}},
        {"resets", [](Server& connection) { connection.Reset(); }},
        {"closes inside a message", [](Server& connection) { connection.Read(); connection.Write(Pong().substr(0, 2)); }},
        {"a message of 2 GB", [](Server& connection) { connection.Write(LongFrame(2u << 30)); HearOut(connection); }},
        {"no messages", [](Server& connection) { connection.Write("\x05HTTP/1.1 400 Bad Request\r\n\r\n"); HearOut(connection); }, Certificate::GOOD, true},
        {"another host", Serve, Certificate::WRONG_HOST},
        {"expired", Serve, Certificate::EXPIRED},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        TlsServer bad(row.Service, row.Shown);
        TlsServer good(Serve);
        {
            auto session = New<Session>(clock, std::vector{bad.Port(), good.Port()});
            auto isAt = [&](const TlsServer& server) {
                return session->Gateway->ConnectionDetails()
                    == fmt::format("[localhost][127.0.0.1][{}]", server.Port());
            };
            // The clock may only run while the client is at the bad server. Otherwise, its wait
            // for the good one could time out as well.
            EXPECT_TRUE(
                session->RunUntil([&] { return !session->Heard.empty(); }, [&] { return row.ClockRuns && isAt(bad); }));
            EXPECT_EQ(session->Heard, "connected\n");
            EXPECT_TRUE(isAt(good));
            session->End();
        }
        // Without a second port, the same failure must be reported instead of passed over.
        auto session = New<Session>(clock, std::vector{bad.Port()});
        EXPECT_TRUE(session->RunUntil([&] { return !session->Heard.empty(); }, [&] { return true; }));
        // A hundred frames of 0.25 seconds give the client 25 more seconds, in which a second
        // report would show up.
        session->RunUntil([frames = 0]() mutable { return ++frames > 100; }, [] { return true; });
        EXPECT_EQ(session->Heard, "dc: GatewayConnection. Connection failed\n");
        session->End();
    }
}

// If a server fails after the sign-in, the client must first handle everything that was sent before, and then report
// once that the connection is lost.
TEST_F(Gateway, ReportsALostConnectionOnce) {
    const std::string lastWords = GatewayFrame(Actions::ERROR_RESPONSE, [] {
        proto::ErrorResponse response;
        response.errorMessage = "banned";
        return response;
    }());

    const struct {
        const char* Name;
        std::function<void(Server&)> AfterLogin;
        const char* Heard;
        bool ClockRuns = false, IsMeasured = false;
    } ROWS[] = {
        {"last words", [&](Server& connection) { connection.Write(lastWords); }, "error banned\ndc: OnDisconnect\n"},
        {"reset inside a message",
            [&](Server& connection) {
                connection.Write(lastWords + LongFrame(100));
                // Waits for the client's ping, which the test sends only after it has heard the
                // error. An earlier reset could discard bytes that the client hasn't read yet.
                connection.Read();
                connection.Reset();
            },
            "error banned\ndc: OnDisconnect\n"},
        {"a message of 2 GB",
            [&](Server& connection) {
                connection.Write(lastWords + LongFrame(2u << 30));
                HearOut(connection);
            },
            "error banned\ndc: GatewayConnectiona message's length is none, or too large\n"},
        {"falls silent", HearOut, "dc: OnDisconnect\n", true},
        {"falls silent while it is measured", HearOut, "dc: OnDisconnect\n", true, true},
        {"answers something else than the ping",
            [](Server& connection) {
                connection.Read();
                // This message must still be handled, but it must not keep the connection from
                // being given up.
                connection.Write(Frame(ActionHandler::ORBIVANE, 4, "d"));
                HearOut(connection);
            },
            "action 4 d\ndc: OnDisconnect\n", true},
        {"a byte now and then",
            [](Server& connection) {
                // Bytes keep arriving, but the announced 100,000 take too long to become a
                // message. Incoming bytes alone must not count as a sign of life.
                connection.Write(LongFrame(100'000));
                while (connection.Write("x")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            },
            "dc: OnDisconnect\n", true},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        TlsServer server([&](Server& connection) {
            GatewayScript script(connection);
            proto::Action action;
            if (!script.Next(action)) return;  // the sign-in
            proto::AuthenticationResponse response;
            response.authenticated = true;
            connection.Write(GatewayFrame(Actions::AUTHENTICATE_RESPONSE, response));
            row.AfterLogin(connection);
        });
        GatewayConnection::SetGatewayNodeId("node7");
        auto session = New<Session>(clock, std::vector{server.Port()});
        EXPECT_TRUE(session->RunUntil([&] { return session->Has("connected"); }));
        session->Gateway->Authenticate(proto::DevicePlatform::android_device, proto::AuthPlatform::guest,
            proto::DistributionPlatform::google_play, "guest", "token", "");
        EXPECT_TRUE(session->RunUntil([&] { return session->Has("login"); }));
        // Rows without the clock send an error, which must be handled before the ping below goes
        // out. The other rows send none, so they skip the wait.
        EXPECT_TRUE(row.ClockRuns || session->RunUntil([&] { return session->Has("error"); }));
        session->Gateway->PingServer(GameConnection::PingType::KEEPALIVE);
        const auto runClock = [&, frames = 0]() mutable {
            constexpr int OFTEN = 12;  // frames; together three seconds
            // Twelve frames of 0.25 seconds make three seconds. These frequent pings must not put
            // off the moment at which the silence is noticed.
            if (row.IsMeasured && ++frames % OFTEN == 0 && session->Gateway->IsConnected())
                session->Gateway->PingServer(GameConnection::PingType::SAMPLE);
            return row.ClockRuns;
        };
        const double before = Clock::Seconds();
        EXPECT_TRUE(session->RunUntil([&] { return session->Has("dc: "); }, runClock));
        EXPECT_LT(Clock::Seconds() - before, 30);
        session->RunUntil([frames = 0]() mutable { return ++frames > 20; }, [] { return true; });
        EXPECT_EQ(session->Heard, std::string("connected\nlogin true\n") + row.Heard);
        EXPECT_EQ(GatewayConnection::GetGatewayNodeId(), "node7");  // remembered, since this server has answered
        session->End();
    }
    Preferences::Close();
}

// A server may answer a keep-alive and then hang. The player must not wait for the sign-in until the next keep-alive.
TEST_F(Gateway, NoticesSoonThatTheSignInIsNotAnswered) {
    TlsServer server([&](Server& connection) {
        GatewayScript script(connection);
        proto::Action action;
        if (!script.Next(action)) return;
        // The sign-in is followed by a message that isn't its answer, so the server seems alive
        // just before it falls silent.
        connection.Write(Frame(ActionHandler::ORBIVANE, 4, "d"));
        HearOut(connection);
    });
    auto session = New<Session>(clock, std::vector{server.Port()});
    EXPECT_TRUE(session->RunUntil([&] { return session->Has("connected"); }));
    session->Gateway->Authenticate(proto::DevicePlatform::android_device, proto::AuthPlatform::guest,
        proto::DistributionPlatform::google_play, "guest", "token", "");
    EXPECT_TRUE(session->RunUntil([&] { return session->Has("action 4 d"); }));
    const double before = Clock::Seconds();
    EXPECT_TRUE(session->RunUntil([&] { return session->Has("dc: "); }, [] { return true; }));
    // The limit is in seconds of the test's clock, and is stricter than the 30 that a lost
    // connection may take in the test above.
    EXPECT_LT(Clock::Seconds() - before, 20);
    session->End();
}

TEST_F(Gateway, TransfersMessagesHoweverTheBytesAreSplit) {
    // Messages for the game begin with one more byte, which the connection must pass on unchanged.
    std::string sent = Frame(ActionHandler::ORBIVANE, 3, "\1abc") + GatewayFrame(Actions::DEV_INFO, proto::DevInfo());
    // These three messages can't be handled. The ones after them must still arrive.
    sent += Frame(ActionHandler::ORBIVANE, 666, "secret") + Frame(ActionHandler::GATEWAY, 7) + "\x03\xff\xff\xff";
    // Only the first of these messages carries a timestamp, from which the time offset below is
    // taken. The long one comes last, so hearing it shows that the others have been dealt with.
    sent += Frame(ActionHandler::SERVICE_2, 4, "d", 1'700'000'005'480)
        + Frame(ActionHandler::ORBIVANE, 5, std::string(100'000, 'x'));
    for (const size_t piece : {sent.size(), size_t{1}, size_t{999}}) {
        SCOPED_TRACE(piece);
        std::mutex lock;
        std::string heard;
        TlsServer server([&](Server& connection) {
            GatewayScript script(connection);
            proto::Action action;
            while (script.Next(action)) {
                proto::UserInfo login;
                std::lock_guard guard(lock);
                heard += fmt::format("{} {}", EnumName(*action.handler), *action.actionId);
                if (Decode(*action.payload, login))
                    heard += fmt::format(
                        " {} {} {}", *login.authData, *login.clientBuildVersion, login.connectInfo.size());
                // At most 1,000 pieces are written separately. With pieces of one byte, this
                // splits the first thousand bytes and spares some hundred thousand writes for the
                // rest.
                for (size_t i = 0; i < 1000 && i * piece < sent.size(); ++i)
                    connection.Write(std::string_view(sent).substr(i * piece, piece));
                // Writes what is left, if anything. The minimum is needed because substr throws if
                // it starts behind the end, as 999 * 1000 would.
                connection.Write(std::string_view(sent).substr(std::min(sent.size(), 1000 * piece)));
            }
        });
        CapturedLog log;
        auto session = New<Session>(clock, std::vector{server.Port()});
        EXPECT_TRUE(session->RunUntil([&] { return session->Has("connected"); }));
        session->Gateway->Authenticate(proto::DevicePlatform::android_device, proto::AuthPlatform::guest,
            proto::DistributionPlatform::google_play, "guest", "secret", "");
        EXPECT_TRUE(session->RunUntil([&] { return session->Has("action 5 "); }));
        // Only the actions 3, 4 and 5 leave lines. The handler throws for 666, the gateway's
        // action 7 is just logged, and three bytes of 0xff are no message.
        EXPECT_EQ(
            session->Heard, "connected\naction 3 \1abc\naction 4 d\naction 5 " + std::string(100'000, 'x') + "\n");
        EXPECT_EQ(session->Gateway->TimeOffsetMilli(), 5500);
        EXPECT_NE(log.Lines().find("unhanded gateway message: DISCONNECT\n"), std::string::npos);
        EXPECT_NE(log.Lines().find("Payload: len 6. Exception: a handler's own fault"), std::string::npos);
        // The word is both the token of the sign-in and the payload of action 666, of which the
        // log shows only the length, 6.
        EXPECT_EQ((log.Lines() + log.Reports()).find("secret"), std::string::npos);
        session->End();
        server.Stop();
        EXPECT_EQ(heard, "GATEWAY 1 secret v1.v141050 2");
    }
}

TEST_F(Gateway, TriesIPv4IPv6AndTheFallbackAddress) {
    TlsServer server(Serve);

    // The address is what remains if the host can't be used. The last two rows give none, so they
    // must fail. The clock stands still, so each attempt must end without a timeout.
    const struct {
        const char* Host;
        const char* Address;
        const char* Heard;
    } ROWS[] = {
        {"localhost", "::1", "connected\n"},    // nothing listens at this address
        {"error", "127.0.0.1", "connected\n"},  // the certificate is valid for the address, not for this name
        {"", "127.0.0.1", "connected\n"},
        {"no-such-host.invalid", "", "dc: GatewayConnection. Connection failed\n"},
        {"ERROR", "", "dc: GatewayConnection. Connection failed\n"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Host);
        auto session = New<Session>(clock, std::vector{server.Port()}, row.Host, row.Address);
        EXPECT_TRUE(session->RunUntil([&] { return !session->Heard.empty(); }));
        EXPECT_EQ(session->Heard, row.Heard);
        session->End();
    }
}

TEST_F(Gateway, ReportsAnInactivePlayerOnce) {
    // Takes the place of the game: ten minutes are allowed, and the test sets how long the player
    // has been away.
    struct Player : Disposable {
        double Allowed() { return 600; }

        double Away() { return Seconds; }

        void Count() { ++Notices; }

        double Seconds = 0;
        int Notices = 0;
    };

    const auto player = New<Player>();
    CommsEvents::GameTimeoutSeconds.Set<&Player::Allowed>(player.Get());
    CommsEvents::SecondsSinceInput.Set<&Player::Away>(player.Get());
    CommsEvents::OnUserInputGameTimeout.Add<&Player::Count>(player.Get());
    TlsServer server(Serve);
    auto session = New<Session>(clock, std::vector{server.Port()});
    EXPECT_TRUE(session->RunUntil([&] { return session->Has("connected"); }));
    // At 599 seconds nothing happens, and 601 gives the first notice. 700 belongs to the same
    // absence, so the count stays at 1. The 0 stands for new input, after which 601 gives a second
    // notice.
    for (const auto& [seconds, notices] : {std::pair(599, 0), {601, 1}, {700, 1}, {0, 1}, {601, 2}}) {
        player->Seconds = seconds;
        // Calls Update directly and not through RunUntil, so that each value is seen by a single
        // update.
        session->Gateway->Update();
        EXPECT_EQ(player->Notices, notices) << seconds;
    }
    session->End();
    player->Dispose();
}

}  // namespace qd
