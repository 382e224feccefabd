#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Net/Certificates.h"
#include <functional>

namespace qd {

class Stream;

struct StreamEnd {
    enum class Reason {
        CLOSED,       // the other side has closed the stream
        NETWORK,      // the connection was refused or cut, or the address can't be reached
        TIMED_OUT,    // the stream didn't open in time
        CERTIFICATE,  // the other side's certificate isn't valid
        TOO_MUCH,     // more bytes wait to be sent than allowed, since the other side doesn't read
    } Why;
    std::string Problem;
};

// Handles the events of one stream, on the network's thread. The handler is deleted when the stream ends.
class StreamHandler {
public:
    virtual ~StreamHandler() = default;
    // The stream is ready to use. An encrypted stream has agreed on its keys by then.
    virtual void OnOpen(Stream&) {}
    virtual void OnBytes(Stream& stream, std::string_view bytes) = 0;  // `bytes` are only valid during the call
    virtual void OnSent(Stream&, size_t /*bytes*/) {}
    // This is called last and once, but not after `Close` or `Cut`.
    virtual void OnEnd(Stream&, const StreamEnd&) {}
};

enum class AddressFamily { NONE, IPV4, IPV6 };  // NONE: the text isn't an IP address
AddressFamily FamilyOf(const std::string& address);

// Exchanges bytes with another program, encrypted or not. Any thread can use the stream. It exists until it is closed,
// even if there is no `Ref` to it.
class Stream : public ZelObject {
public:
    struct Target {
        std::string Host = {};     // the name that the certificate must have; empty: the address is used
        std::string Address = {};  // an IP address
        int Port = 0;
        bool IsEncrypted = true;
        double TimeoutSeconds = 5;  // for connecting, and again for agreeing on keys
    };
    static constexpr size_t MAX_WAITING = 16 << 20;  // the most bytes that can wait to be sent
    // How long `Close` goes on sending, and waits until the other side closes the stream, too.
    static constexpr double CLOSING_SECONDS = 5;

    static Ref<Stream> Connect(Target target, std::unique_ptr<StreamHandler> handler);

    virtual void Send(std::string_view bytes) = 0;  // can be called before the stream is open; never blocks
    virtual void SetReading(bool reads) = 0;        // false: stops reading, so that the other side has to wait
    virtual void Close() = 0;  // closes the stream once everything is sent; the handler isn't called any more
    virtual void Cut() = 0;    // closes the stream at once, as if the network had failed
};

// Accepts connections until it is closed.
class StreamListener : public ZelObject {
public:
    struct Options {
        std::string Address = "127.0.0.1";  // an IP address
        int Port = 0;                       // 0: any free port
        TlsIdentity Identity = {};          // empty: streams aren't encrypted
    };
    // Called for each new stream, on the network's thread.
    using MakeHandler = std::function<std::unique_ptr<StreamHandler>()>;

    // Returns null if it can't listen there.
    static Ref<StreamListener> Open(const Options& options, MakeHandler makeHandler, std::string& problem);
    virtual int Port() const = 0;
    // Stops listening and cuts all its streams. When it returns, all of their handlers are deleted.
    virtual void Close() = 0;
};

}  // namespace qd
