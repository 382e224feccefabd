#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

namespace ConnectionConfig {
inline constexpr int SOCKET_TIMEOUT_MS = 5000;               // milliseconds to wait for the first address and port
inline constexpr int SOCKET_TIMEOUT_INCREASE_AMOUNT = 2000;  // added for each further address and port
inline constexpr int MAX_TIMEOUT_VALUE = 12000;
inline constexpr int UNSTABLE_NETWORK_TIMEOUT = 6000;
inline constexpr int RESPONSE_TIMEOUT_WARNING = 5000;
inline constexpr int PING_TIMEOUT = 5000;
int GetNextConnectionID();  // any thread may call this
}  // namespace ConnectionConfig

struct RepeatingSendHandle {
    int mId = -1;  // -1 for no message
    bool IsValid() const { return mId > 0; }
    bool operator==(const RepeatingSendHandle&) const = default;
    static RepeatingSendHandle Create();
    static const RepeatingSendHandle Empty;
};
inline constexpr RepeatingSendHandle RepeatingSendHandle::Empty;

class RepeatingSend;

// A connection to one address. `Update` raises all events in the order in which things have happened. The end of the
// connection is reported one `Update` after the last bytes, so that these can be handled first. Main thread.
class IConnection : public Disposable {
public:
    Event<IConnection&> Connected;
    Event<IConnection&> ConnectFailed;  // raised once, instead of `Connected`
    Event<IConnection&> Disconnected;   // raised once, also after `Dispose`
    // Raised instead of `Disconnected` if an error on this device has ended the connection.
    Event<IConnection&, std::string_view> Errored;
    Event<IConnection&, std::string_view> DataReceived;  // the bytes exist only during the call
    Event<IConnection&> DataSent;

    IConnection();
    virtual void Connect(std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) = 0;
    virtual void Update() = 0;  // call this once a frame
    virtual bool IsConnected() const = 0;
    virtual int Send(std::string_view bytes) = 0;  // returns the number of bytes that were accepted, or -1
    void Dispose() override;                       // derived classes close the connection first, and then call this
    void SilentDispose();                          // like `Dispose`, but doesn't raise `Disconnected`

    // Sends the data now, and then again every `intervalSeconds` until the connection ends, even while the main thread
    // is busy. Only for classes whose `Send` may be called from any thread.
    RepeatingSendHandle SendRepeating(std::string data, float intervalSeconds);
    void ClearRepeating(RepeatingSendHandle handle);
    void ClearAllRepeating();

    bool HasTimedOut() const { return mHasTimedOut; }
    bool ClosedRemotely() const { return mClosedRemotely; }
    const std::string& ConnectionDetails() const { return mConnectionDetails; }  // such as "[host][address][port]"
    const std::string& SocketIdentifier() const { return mLogTag; }              // such as "[socket:7]"
protected:
    void SetTarget(std::string_view hostName, std::string_view hostIP, int port);
    bool mHasTimedOut = false;
    bool mClosedRemotely = false;
private:
    std::string mConnectionDetails;
    const std::string mLogTag;
    std::vector<Ref<RepeatingSend>> mRepeatingSendCalls;
    bool mSkipDisconnectCallback = false;
};

}  // namespace qd
