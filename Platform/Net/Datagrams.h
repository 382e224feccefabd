#pragma once
#include "Platform/Base/Object.h"
#include <functional>

namespace qd {

// Sends datagrams to one address and receives those from there. Each arrives as a whole, but may come twice, late or
// never. Any thread can use the socket. It exists until it is closed, even if there is no `Ref` to it.
class DatagramSocket : public ZelObject {
public:
    static constexpr size_t MAX_SIZE = 4096;  // the most bytes of a received datagram; the rest of a longer one is lost
    using Receiver = std::function<void(std::string_view datagram)>;

    // `receiver` is called on the network's thread. Returns null if `address` isn't an IP address, or if `port` isn't
    // valid.
    static Ref<DatagramSocket> Connect(std::string_view address, int port, Receiver receiver);
    // Waits for datagrams on a free port of this address, and stores its number in `port`. Accepts every sender until
    // `StayWithSender` is called.
    static Ref<DatagramSocket> Listen(std::string_view address, int& port, Receiver receiver);
    // Call this from the receiver. From then on, datagrams are only received from that sender and sent to it.
    virtual void StayWithSender() = 0;
    virtual void Send(std::string datagram) = 0;
    virtual void Close() = 0;  // the receiver may still get a last datagram
};

}  // namespace qd
