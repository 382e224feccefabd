#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Net/Certificates.h"
#include <functional>

namespace qd {

class Stream;

struct StreamOutcome {
    enum class Reason {
        CLOSED,     // the other program has closed the stream
        NETWORK,    // the connection was refused or cut, or the address can't be reached
        TIMED_OUT,  // connecting took too long
        CERTIFICATE,
        TOO_MUCH,  // more than `MAX_WAITING` bytes wait to be sent, since the other program doesn't read them
    } Why;
    std::string Problem;
};

// Gets the events of one stream, on the network's thread. It is deleted when the stream ends.
class StreamHandler {
public:
    virtual ~StreamHandler() = default;
    virtual void OnOpen(Stream&) {}
    virtual void OnBytes(Stream& stream, std::string_view bytes) = 0;  // `bytes` are only valid during the call
    virtual void OnSent(Stream&, size_t /*bytes*/) {}
    // Called when the stream ends, but not after `Close` or `Cut`. No other function is called after this one.
    virtual void OnEnd(Stream&, const StreamOutcome&) {}
};

enum class AddressFamily { NONE, IPV4, IPV6 };  // NONE: not an IP address
AddressFamily FamilyOf(const std::string& address);

// A connection (TCP) to another program, encrypted or not. Any thread can use it. It works until it is closed, even if
// there is no `Ref` to it.
class Stream : public ZelObject {
public:
    struct Target {
        // the name for which the certificate must be valid; if empty, it must be valid for `Address`
        std::string Host = {};
        std::string Address = {};  // an IP address
        int Port = 0;
        bool IsEncrypted = true;
        double TimeoutSeconds = 5;  // for connecting, and again for exchanging keys
    };
    static constexpr size_t MAX_WAITING = 16 << 20;
    // After `Close`, the stream still sends all waiting bytes, and waits for the other program to close it, too. It
    // ends after this time at the latest.
    static constexpr double CLOSING_SECONDS = 5;

    static Ref<Stream> Connect(Target target, std::unique_ptr<StreamHandler> handler);

    virtual void Send(std::string_view bytes) = 0;  // can be called before the stream is open; returns at once
    virtual void SetReading(bool reads) = 0;        // false stops reading, so that the other program has to wait
    virtual void Close() = 0;
    virtual void Cut() = 0;  // closes the stream at once, as if the connection had broken
};

// Accepts connections from other programs until it is closed.
class StreamListener : public ZelObject {
public:
    struct Options {
        std::string Address = "127.0.0.1";
        int Port = 0;               // 0: any free port
        TlsIdentity Identity = {};  // if empty, connections aren't encrypted
    };
    // Returns the handler for a new connection. Called on the network's thread.
    using MakeHandler = std::function<std::unique_ptr<StreamHandler>()>;

    // Returns null and the reason in `problem` if the port isn't free or the address isn't valid.
    static Ref<StreamListener> Open(const Options& options, MakeHandler makeHandler, std::string& problem);
    virtual int Port() const = 0;
    // Stops listening, and closes all connections at once. When it returns, all of their handlers are deleted.
    virtual void Close() = 0;
};

}  // namespace qd
