// Tests that all kinds of connections behave in the same way.
#include "Lib/Engine/Comms/ConnectionFallback.h"
#include "Lib/Engine/Comms/ConnectionWebSocket.h"
#include "Platform/Base/Clock.h"
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include "Tests/Support/HttpsServer.h"
#include "Tests/Support/WebSocketAnswer.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// Records the events of a connection, in order.
struct Listener : Disposable {
    // Subscribes to the connection's events. A listener must be made before Connect is called,
    // since it can't record what happened earlier.
    explicit Listener(IConnection& connection) {
        connection.Connected.Add<&Listener::HearConnected>(this);
        connection.ConnectFailed.Add<&Listener::HearFailed>(this);
        connection.Disconnected.Add<&Listener::HearDisconnected>(this);
        connection.DataReceived.Add<&Listener::HearData>(this);
    }

    void HearConnected() { Heard += "connected "; }

    void HearFailed() { Heard += "failed"; }

    void HearDisconnected() { Heard += "disconnected"; }

    void HearData(IConnection&, std::string_view bytes) {
        // Bytes keeps the received data in full, while Heard keeps a readable account of the
        // order. A piece of 20 bytes or more appears there as "long".
        Bytes += bytes;
        (Heard += bytes.size() < 20 ? bytes : "long") += ' ';
    }

    std::string Heard, Bytes;
};

// Sends back everything that it receives. Closes the connection after "bye".
struct Echo : StreamHandler {
    void OnBytes(Stream& stream, std::string_view bytes) override {
        stream.Send(bytes);
        // Only the bytes of this one call are examined, so "bye" must arrive in one piece. The
        // echo is sent before the close, because the client must hear "bye" before the connection
        // ends.
        if (bytes.ends_with("bye")) stream.Close();
    }
};

}  // namespace

TEST(Connection, AllClassesBehaveAlike) {
    const TlsIdentity identity = TlsIdentity::Make("127.0.0.1");
    SetRootCertificates(identity.Certificate);

    // The explicit return types give the lambdas one common signature, so that each converts to
    // the function pointer Make. Only the encrypted row gives its server an identity.
    const struct {
        const char* Name;
        Ref<IConnection> (*Make)();
        TlsIdentity Identity;
    } ROWS[] = {
        {"plain", []() -> Ref<IConnection> { return New<ConnectionAsync>(); }, {}},
        {"encrypted", []() -> Ref<IConnection> { return New<ConnectionAsyncEncrypted>(); }, identity},
        {"without a thread", []() -> Ref<IConnection> { return New<ConnectionFallback>(); }, {}},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Clock::Manual clock;
        std::string problem;
        const auto server = StreamListener::Open(
            {.Identity = row.Identity}, [] { return std::make_unique<Echo>(); }, problem);
        // Each frame runs the deadlines that are due, then updates the connection, and only then
        // asks whether the test may go on.
        const auto run = [&](IConnection& connection, const std::function<bool()>& isDone) {
            return RunFramesUntil([&] {
                Network::RunDeadlines();
                connection.Update();
                return isDone();
            });
        };

        const auto connection = row.Make();
        const auto listener = New<Listener>(*connection);
        // Before Connect, Send must refuse with -1. It must not keep the bytes for later either:
        // five more would make the echo below longer than what was sent.
        EXPECT_EQ(connection->Send("early"), -1);
        connection->Connect("", "127.0.0.1", server->Port(), 5000);
        EXPECT_TRUE(run(*connection, [&] { return connection->IsConnected(); }));
        const std::string sent(300'000, 'x');
        EXPECT_EQ(connection->Send(sent), 300'000);
        EXPECT_TRUE(run(*connection, [&] { return listener->Bytes.size() == sent.size(); }));
        listener->Bytes.clear();

        const RepeatingSendHandle handle = connection->SendRepeating("ping", 5);
        EXPECT_TRUE(run(*connection, [&] { return listener->Bytes == "ping"; }));  // sent at once, and then repeatedly
        // The two steps add up to 5.1 seconds: 4.9 falls short of the interval of 5, and 0.2 more
        // passes it once. So one repetition is due, which gives "pingping".
        clock.Advance(4.9);
        Network::RunDeadlines();
        clock.Advance(0.2);
        EXPECT_TRUE(run(*connection, [&] { return listener->Bytes == "pingping"; }));
        connection->ClearRepeating(handle);
        // A hundred seconds would be enough for twenty more pings. The "pingpingbye" below shows
        // that ClearRepeating has stopped them.
        clock.Advance(100);
        connection->Send("bye");
        EXPECT_TRUE(run(*connection, [&] { return connection->IsDisposed(); }));
        EXPECT_EQ(listener->Bytes, "pingpingbye");
        // Only the beginning and the end are compared, since the number of "long" entries depends
        // on how the echo was split.
        EXPECT_TRUE(listener->Heard.starts_with("connected long ") && listener->Heard.ends_with("bye disconnected"))
            << listener->Heard;
        EXPECT_TRUE(connection->ClosedRemotely());
        EXPECT_EQ(connection->SendRepeating("ping", 5), RepeatingSendHandle::Empty);

        const auto silent = row.Make();
        const auto silentListener = New<Listener>(*silent);
        silent->Connect("", "127.0.0.1", server->Port(), 5000);
        EXPECT_TRUE(run(*silent, [&] { return silent->IsConnected(); }));
        // SilentDispose must end the connection without a "disconnected", and the Dispose after it
        // must not report one either.
        silent->SilentDispose();
        silent->Dispose();
        EXPECT_EQ(silentListener->Heard, "connected ");
        server->Close();

        for (const char* address : {"127.0.0.1", "no address"}) {  // nothing listens there any more
            const auto refused = row.Make();
            const auto refusedListener = New<Listener>(*refused);
            refused->Connect("", address, server->Port(), 5000);
            EXPECT_TRUE(run(*refused, [&] { return !refusedListener->Heard.empty(); }));
            // Runs about twenty more frames after the first report, so that a second one would
            // show up in Heard.
            run(*refused, [frames = 0]() mutable { return ++frames > 20; });
            EXPECT_EQ(refusedListener->Heard, "failed") << address;
        }
    }
}

TEST(ConnectionWebSocket, AssemblesMessagesFromFrames) {
    using namespace std::string_literals;
    // Byte 0x82 starts a final binary frame, and 0x7f says that the length follows in eight bytes.
    // These hold 0x10000, which is 65,536. The suffix s is needed, because a plain literal would
    // end at its first zero byte.
    std::string longOne = "\x82\x7f\0\0\0\0\0\1\0\0"s;
    longOne.resize(longOne.size() + 65536, 'x');

    // The first byte of a frame holds the flag 0x80 for the last piece, and the kind below it: 0
    // continues a message, 1 is text, 2 is binary, 8 closes and 9 is a ping. So the pieces "on"
    // and "e" join to "one", although a ping comes between them. After a close, here with the code
    // 0x03e8 or 1000, a further message must not be heard.
    const struct {
        const char* Name;
        std::string Sent;
        const char* Heard;
    } ROWS[] = {
        {"two at once", "\x82\3one\x81\3two", "connected one two disconnected"},
        {"in pieces, with a ping between", "\2\2on\x89\1?\x80\1e", "connected one disconnected"},
        {"long", longOne, "connected long disconnected"},
        {"goodbye", "\x88\2\3\xe8\x82\3one"s, "connected disconnected"},
        {"scrambled", "\x82\3one\x82\x83\0\0\0\0two"s, "connected one disconnected"},
        {"a rest of nothing", "\x80\3one", "connected disconnected"},
        {"of 2 GB", "\x82\x7f\0\0\0\0\x80\0\0\0"s, "connected disconnected"},
    };

    SetRootCertificates(TlsServer::RootCertificate());
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        std::string path;
        TlsServer server([&](TlsServer::Connection& connection) {
            const std::string request = connection.Read();
            path = request.substr(0, request.find('\r'));
            // The frames go out in the same write as the answer, so the client must keep what
            // follows the header instead of dropping it.
            connection.Write(WebSocketAnswer(request) + row.Sent);
        });
        const auto socket = New<ConnectionWebSocket>();
        socket->UriPath = "/chat?room=7";
        const auto listener = New<Listener>(*socket);
        socket->Connect("localhost", "", server.Port(), 5000);
        EXPECT_TRUE(RunFramesUntil([&] {
            socket->Update();
            return socket->IsDisposed();
        }));
        EXPECT_EQ(listener->Heard, row.Heard);
        EXPECT_EQ(path, "GET /chat?room=7 HTTP/1.1");
    }
}

TEST(ConnectionWebSocket, SendsMaskedFrames) {
    SetRootCertificates(TlsServer::RootCertificate());
    std::string heard;
    TlsServer server([&](TlsServer::Connection& connection) {
        connection.Write(WebSocketAnswer(connection.Read()));
        const std::string frame = connection.Read();
        for (size_t i = 0; i + 6 < frame.size(); ++i) heard += static_cast<char>(frame[6 + i] ^ frame[2 + i % 4]);
        // The second byte is the mask bit 0x80 plus the length 5.
        EXPECT_EQ(frame.substr(0, 2), "\x82\x85");
    });
    const auto socket = New<ConnectionWebSocket>();
    socket->Connect("localhost", "127.0.0.1", server.Port(), 5000);
    EXPECT_EQ(socket->Send("early"), -1);
    EXPECT_TRUE(RunFramesUntil([&] {
        socket->Update();
        return socket->IsConnected();
    }));
    EXPECT_EQ(socket->Send("hello"), 5);
    EXPECT_TRUE(RunFramesUntil([&] {
        socket->Update();
        return socket->IsDisposed();
    }));
    EXPECT_EQ(heard, "hello");
}

TEST(ConnectionWebSocket, ReportsAFailedHandshakeOnce) {
    SetRootCertificates(TlsServer::RootCertificate());
    TlsServer server([](TlsServer::Connection& connection) {
        connection.Read();
        connection.Write(
            "HTTP/1.1 101 Switching Protocols\r\nSec-WebSocket-Accept: AAAAAAAAAAAAAAAAAAAAAAAAAAA=\r\n\r\n");
    });
    // The first case reaches the server, whose accept value isn't calculated from the client's
    // key. The others have neither host nor address, a path with a line break that would add a
    // header line, and a name that can't be resolved.
    for (const auto& [host, path] :
        {std::pair("localhost", "/"), {"", "/"}, {"localhost", "/\r\nX-Other: 1"}, {"no-such-host.invalid", "/"}}) {
        const auto socket = New<ConnectionWebSocket>();
        socket->UriPath = path;
        const auto listener = New<Listener>(*socket);
        socket->Connect(host, "", server.Port(), 5000);
        EXPECT_TRUE(RunFramesUntil([&] {
            socket->Update();
            return !listener->Heard.empty();
        }));
        RunFramesUntil([&, frames = 0]() mutable {
            socket->Update();
            return ++frames > 20;
        });
        EXPECT_EQ(listener->Heard, "failed") << host << path;
    }
}

}  // namespace qd
