#pragma once
#include "Platform/Base/Object.h"
#include <functional>

namespace qd {

// Datagrams to and from one address: each comes whole, and perhaps twice, late or never. Any thread may use the socket.
// It lives until it's closed, even if nobody holds it.
class DatagramSocket : public ZelObject {
public:
    static constexpr size_t MAX_SIZE = 4096;  // the most bytes of a received datagram; the rest of a longer one is lost
    using Receiver = std::function<void(std::string_view datagram)>;

    // The receiver is called on the network's thread. Null when `address` is no address in numbers, or `port` no port.
    static Ref<DatagramSocket> Connect(std::string_view address, int port, Receiver receiver);
    // Waits for a peer on a free port of this address, and stores its number in `port`. Receives from everybody until
    // `StayWithSender`.
    static Ref<DatagramSocket> Listen(std::string_view address, int& port, Receiver receiver);
    // Called from within the receiver: from then on only that sender is heard and answered.
    virtual void StayWithSender() = 0;
    virtual void Send(std::string datagram) = 0;
    virtual void Close() = 0;  // the receiver may still get a last datagram
};

}  // namespace qd
