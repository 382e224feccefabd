#pragma once
#include "Platform/Base/Object.h"
#include <functional>

namespace qd {

// Datagrams to and from one address: each comes whole, and perhaps twice, late or never. Any thread may use it. It
// lives until it's closed, held or not.
class DatagramSocket : public ZelObject {
public:
    static constexpr size_t MAX_SIZE = 4096;  // of one that comes; the rest of a longer one is lost
    using Receiver = std::function<void(std::string_view datagram)>;

    // The receiver is called on the network's thread. Null when the address, in numbers, or the port is none.
    static Ref<DatagramSocket> Connect(std::string_view address, int port, Receiver receiver);
    // Waits on any free port of this address, which becomes `port`, for somebody to talk with: hears all until it is
    // told whom to stay with.
    static Ref<DatagramSocket> Listen(std::string_view address, int& port, Receiver receiver);
    // Called from within the receiver: from then on only that sender is heard and answered.
    virtual void StayWithSender() = 0;
    virtual void Send(std::string datagram) = 0;
    virtual void Close() = 0;  // a last datagram may still come
};

}  // namespace qd
