/*
 * Checks the client's side of web sockets against a small TLS server inside each test. The server
 * reads the request and writes an answer, which Accept calculates except where a wrong one is
 * wanted, and then sends raw frames or reads one. Meanwhile, the test calls Update until the
 * client is connected, disposed or has reported a failure. A Listener that is attached before
 * Connect gathers the events in one string, which is compared as a whole, so that a doubled or
 * misplaced event is noticed.
 */
#include "Lib/Engine/Comms/ConnectionWebSocket.h"
#include "Platform/Net/Certificates.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/sha.h>

namespace qd {
namespace {

// The server's answer to the request for a web socket.
std::string Accept(std::string_view request) {
    std::string key(request.substr(request.find("Sec-WebSocket-Key: ") + 19, 24));
    // The web socket standard prescribes this fixed text: the server appends it to the client's
    // key, and returns the SHA-1 hash of both in Base64. The request must contain the key's
    // header, spelled as above.
    key += "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    // The hash has 20 bytes, which become 28 characters and a closing zero, so 40 bytes are
    // enough.
    unsigned char hash[SHA_DIGEST_LENGTH], text[40];
    SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), hash);
    EVP_EncodeBlock(text, hash, sizeof hash);
    return "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nsec-websocket-accept: " + std::string(reinterpret_cast<char*>(text)) + "\r\n\r\n";
}

struct Listener : Disposable {
    explicit Listener(IConnection& connection) {
        connection.Connected.Add<&Listener::HearConnected>(this);
        connection.ConnectFailed.Add<&Listener::HearFailed>(this);
        connection.Disconnected.Add<&Listener::HearDisconnected>(this);
        connection.DataReceived.Add<&Listener::HearData>(this);
    }
    void HearConnected() { Heard += "connected "; }
    void HearFailed() { Heard += "failed"; }
    void HearDisconnected() { Heard += "disconnected"; }
    void HearData(IConnection&, std::string_view bytes) { (Heard += bytes.size() < 20 ? bytes : "long") += ' '; }
    std::string Heard;
};

}  // namespace

TEST(ConnectionWebSocket, TakesMessagesWhole) {
    using namespace std::string_literals;
    std::string longOne = "\x82\x7f\0\0\0\0\0\1\0\0"s;
    longOne.resize(longOne.size() + 65536, 'x');
    // In the row "scrambled", the length byte 0x83 is the mask bit plus 3. A server must not mask
    // its frames, so the client hangs up. It does the same for a continuation that has nothing to
    // continue, and for a length of 0x80000000, which is one more than the largest 32-bit int.
    const struct { const char* Name; std::string Sent; const char* Heard; } ROWS[] = {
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
            connection.Write(Accept(request) + row.Sent);
        });
        const auto socket = New<ConnectionWebSocket>();
        socket->UriPath = "/chat?room=7";
        const auto listener = New<Listener>(*socket);
        socket->Connect("localhost", "", server.Port(), 5000);
        EXPECT_TRUE(RunFramesUntil([&] { socket->Update(); return socket->IsDisposed(); }));
        EXPECT_EQ(listener->Heard, row.Heard);
        EXPECT_EQ(path, "GET /chat?room=7 HTTP/1.1");
    }
}

TEST(ConnectionWebSocket, IsUnderstood) {
    SetRootCertificates(TlsServer::RootCertificate());
    std::string heard;
    TlsServer server([&](TlsServer::Connection& connection) {
        connection.Write(Accept(connection.Read()));
        const std::string frame = connection.Read();
        // The frame of "hello" has 11 bytes: two of header, four of mask and five of text. Byte i
        // of the text is restored with mask byte i % 4, so the fifth uses the first one again.
        for (size_t i = 0; i + 6 < frame.size(); ++i) heard += static_cast<char>(frame[6 + i] ^ frame[2 + i % 4]);
        EXPECT_EQ(frame.substr(0, 2), "\x82\x85");
    });
    const auto socket = New<ConnectionWebSocket>();
    socket->Connect("localhost", "127.0.0.1", server.Port(), 5000);
    EXPECT_EQ(socket->Send("early"), -1);
    EXPECT_TRUE(RunFramesUntil([&] { socket->Update(); return socket->IsConnected(); }));
    // The result counts the bytes of the message, not those of the frame.
    EXPECT_EQ(socket->Send("hello"), 5);
    EXPECT_TRUE(RunFramesUntil([&] { socket->Update(); return socket->IsDisposed(); }));
    EXPECT_EQ(heard, "hello");
}

TEST(ConnectionWebSocket, FailsOnce) {
    SetRootCertificates(TlsServer::RootCertificate());
    TlsServer server([](TlsServer::Connection& connection) {
        connection.Read();
        connection.Write("HTTP/1.1 101 Switching Protocols\r\nSec-WebSocket-Accept: AAAAAAAAAAAAAAAAAAAAAAAAAAA=\r\n\r\n");
    });
    for (const auto& [host, path] : {std::pair("localhost", "/"), {"", "/"}, {"localhost", "/\r\nX-Other: 1"}, {"no-such-host.invalid", "/"}}) {
        const auto socket = New<ConnectionWebSocket>();
        socket->UriPath = path;
        const auto listener = New<Listener>(*socket);
        socket->Connect(host, "", server.Port(), 5000);
        EXPECT_TRUE(RunFramesUntil([&] { socket->Update(); return !listener->Heard.empty(); }));
        // The failed connection is updated further, since a repeated report could come in a later
        // frame.
        RunFramesUntil([&, frames = 0]() mutable { socket->Update(); return ++frames > 20; });
        EXPECT_EQ(listener->Heard, "failed") << host << path;
    }
}

}  // namespace qd
