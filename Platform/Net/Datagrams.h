#pragma once
#include "Platform/Base/Object.h"
#include <functional>

namespace qd {

// Exchanges datagrams (UDP) with one address. A datagram arrives as a whole, but it can arrive twice, late or never.
// Any thread can use the socket. It works until it is closed, even if there is no `Ref` to it.
class DatagramSocket : public ZelObject {
public:
    static constexpr size_t MAX_SIZE = 4096;  // longer datagrams are cut off when they are received
    using Receiver = std::function<void(std::string_view datagram)>;

    // Calls `receiver` on the network's thread. Returns null if `address` isn't an IP address or `port` isn't valid.
    static Ref<DatagramSocket> Connect(std::string_view address, int port, Receiver receiver);
    // Receives datagrams on a free port of this machine's address, and returns that port in `port`. Everybody can send
    // to it until `StayWithSender` is called.
    static Ref<DatagramSocket> Listen(std::string_view address, int& port, Receiver receiver);
    // The receiver can call this while it handles a datagram. From then on, the socket only exchanges datagrams with
    // the sender of that datagram.
    virtual void StayWithSender() = 0;
    virtual void Send(std::string datagram) = 0;
    virtual void Close() = 0;  // one more datagram may still reach the receiver
};

}  // namespace qd
