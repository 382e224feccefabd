#pragma once
#include "Platform/Base/Object.h"
#include <functional>

namespace qd {

// Datagrams to and from one address: each comes whole, and perhaps twice, late or never. Any thread may use it. It lives
// until it's closed, held or not.
class DatagramSocket : public ZelObject {
public:
    static constexpr size_t MAX_SIZE = 4096;            // of one that comes; the rest of a longer one is lost
    using Receiver = std::function<void(std::string_view datagram)>;

    // The receiver is called on the network's thread. Null when the address, in numbers, or the port is none.
    static Ref<DatagramSocket> Connect(std::string_view address, int port, Receiver receiver);
    virtual void Send(std::string datagram) = 0;
    virtual void Close() = 0;                           // a last datagram may still come
};

}  // namespace qd
