/*
 * Checks that a datagram socket outlives the absence of its server, delivers empty datagrams and
 * refuses unusable addresses. The handler appends to a string under a lock, which the test's
 * thread takes too.
 */
#include "Platform/Net/Datagrams.h"
#include "Tests/Support/DatagramServer.h"
#include "Tests/Support/HttpsServer.h"
#include <mutex>

namespace qd {

TEST(DatagramSocket, WorksOnceTheServerHasStarted) {
    const int port = DatagramServer().Port();  // the server has closed, so the port is free again
    std::mutex lock;
    std::string received;
    auto socket = DatagramSocket::Connect("127.0.0.1", port, [&](std::string_view datagram) {
        std::lock_guard guard(lock);
        received += datagram.empty() ? "(empty)" : datagram;
    });
    ASSERT_TRUE(socket);
    socket->Send("lost");
    socket->Send("lost");

    std::string got;
    DatagramServer server(port);
    // Datagrams may get lost, so the ping is repeated until the server has one.
    EXPECT_TRUE(RunFramesUntil([&] { return got == "ping" || (socket->Send("ping"), server.Receive(got)); }));
    server.Send("");
    server.Send("pong");
    EXPECT_TRUE(RunFramesUntil([&] {
        std::lock_guard guard(lock);
        return received == "(empty)pong";
    }));
    socket->Close();
    // Refused are a host name, an empty address and ports outside 1 to 65535.
    for (const auto& [address, wrongPort] :
        {std::pair{"localhost", 80}, {"", 80}, {"127.0.0.1", 0}, {"127.0.0.1", 65536}})
        EXPECT_FALSE(DatagramSocket::Connect(address, wrongPort, nullptr)) << address << " " << wrongPort;
}

}  // namespace qd
