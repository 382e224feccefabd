#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Net/Certificates.h"
#include <functional>

namespace qd {

class Stream;

struct StreamEnd {
    enum class Reason {
        CLOSED,       // by the other side
        NETWORK,      // refused, cut or unreachable
        TIMED_OUT,    // before it was open
        CERTIFICATE,  // the other side isn't who it should be
        TOO_MUCH,     // more waits to be sent than allowed: the other side doesn't read
    } Why;
    std::string Problem;
};

// Hears what happens to one stream, on the network's thread. The handler is deleted when the stream ends.
class StreamHandler {
public:
    virtual ~StreamHandler() = default;
    // The stream is ready; an encrypted one once the keys are agreed on.
    virtual void OnOpen(Stream&) {}
    virtual void OnBytes(Stream& stream, std::string_view bytes) = 0;  // `bytes` are valid during the call
    virtual void OnSent(Stream&, size_t /*bytes*/) {}
    // The last call, which comes once, but not after `Close` or `Cut`.
    virtual void OnEnd(Stream&, const StreamEnd&) {}
};

enum class AddressFamily { NONE, IPV4, IPV6 };  // none: it is no address in numbers
AddressFamily FamilyOf(const std::string& address);

// Bytes to and from another program, encrypted or plain. Any thread may use the stream. It lives until it's closed,
// even if nobody holds it.
class Stream : public ZelObject {
public:
    struct Target {
        std::string Host = {};     // whom the certificate must name; empty: the address
        std::string Address = {};  // an IP address
        int Port = 0;
        bool IsEncrypted = true;
        double TimeoutSeconds = 5;  // for the connection, and again for agreeing on keys
    };
    static constexpr size_t MAX_WAITING = 16 << 20;  // the most bytes that may wait to be sent
    static constexpr double CLOSING_SECONDS = 5;     // how long `Close` sends what waits, and waits for the other side

    static Ref<Stream> Connect(Target target, std::unique_ptr<StreamHandler> handler);

    virtual void Send(std::string_view bytes) = 0;  // also before the stream is open; never waits
    virtual void SetReading(bool reads) = 0;        // false: the other side has to wait until it is true again
    virtual void Close() = 0;                       // closes once all is sent; the handler hears no more
    virtual void Cut() = 0;                         // closes at once, as when a network fails
};

// Waits for others who want to connect, until it's closed.
class StreamListener : public ZelObject {
public:
    struct Options {
        std::string Address = "127.0.0.1";  // an IP address
        int Port = 0;                       // 0: any that is free
        TlsIdentity Identity = {};          // empty: streams are plain
    };
    // called for each stream, on the network's thread
    using MakeHandler = std::function<std::unique_ptr<StreamHandler>()>;

    // Null when it can't listen there.
    static Ref<StreamListener> Open(const Options& options, MakeHandler makeHandler, std::string& problem);
    virtual int Port() const = 0;
    // Ends listening and cuts its streams; when it returns, none of their handlers is left.
    virtual void Close() = 0;
};

}  // namespace qd
