/*
 * A small UDP server for tests, bound to the loopback address. Receive takes one waiting datagram
 * and remembers its sender, and Send answers that sender, so a Receive has to succeed before the
 * first Send.
 */
#pragma once
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <string>
#include <sys/socket.h>
#include <unistd.h>

namespace qd {

// Receives and sends datagrams on this machine. Answers go to the sender of the last one.
class DatagramServer {
public:
    explicit DatagramServer(int port = 0) {  // 0 chooses any free port
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        place.sin_port = htons(static_cast<uint16_t>(port));
        EXPECT_EQ(bind(mSocket, reinterpret_cast<sockaddr*>(&place), sizeof place), 0);
        socklen_t size = sizeof place;
        // Tells which port the system chose if 0 was requested.
        getsockname(mSocket, reinterpret_cast<sockaddr*>(&place), &size);
        mPort = ntohs(place.sin_port);
    }
    ~DatagramServer() { close(mSocket); }
    DatagramServer(const DatagramServer&) = delete;
    int Port() const { return mPort; }
    // Doesn't wait. The buffer is larger than any UDP datagram, so none is cut off. An empty
    // datagram returns true with an empty text.
    bool Receive(std::string& datagram) {  // returns false if there is none
        datagram.resize(65536);
        socklen_t size = sizeof mClient;
        const ssize_t count = recvfrom(
            mSocket, datagram.data(), datagram.size(), MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&mClient), &size);
        datagram.resize(count < 0 ? 0 : static_cast<size_t>(count));
        return count >= 0;
    }
    void Send(std::string_view datagram) {
        EXPECT_EQ(
            sendto(mSocket, datagram.data(), datagram.size(), 0, reinterpret_cast<sockaddr*>(&mClient), sizeof mClient),
            std::ssize(datagram));
    }
private:
    // Initialized before the constructor's body, which binds it.
    const int mSocket = socket(AF_INET, SOCK_DGRAM, 0);
    int mPort = 0;
    sockaddr_in mClient{};
};

}  // namespace qd
