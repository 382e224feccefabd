#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

namespace ConnectionConfig {
inline constexpr int SOCKET_TIMEOUT_MS = 5000;               // for the first address and port of a server
inline constexpr int SOCKET_TIMEOUT_INCREASE_AMOUNT = 2000;  // added for each further address and port
inline constexpr int MAX_TIMEOUT_VALUE = 12000;
inline constexpr int UNSTABLE_NETWORK_TIMEOUT = 6000;
inline constexpr int RESPONSE_TIMEOUT_WARNING = 5000;
inline constexpr int PING_TIMEOUT = 5000;
int GetNextConnectionID();  // any thread
}  // namespace ConnectionConfig

// Identifies a message that a connection sends repeatedly.
struct RepeatingSendHandle {
    int mId = -1;  // none
    bool IsValid() const { return mId > 0; }
    bool operator==(const RepeatingSendHandle&) const = default;
    static RepeatingSendHandle Create();
    static const RepeatingSendHandle Empty;
};
inline constexpr RepeatingSendHandle RepeatingSendHandle::Empty;

class RepeatingSend;

// A connection to one address. All events come from `Update`, in the order in which things happened. The end of the
// connection is reported one `Update` after the last bytes, so that these are handled first. Main thread.
class IConnection : public Disposable {
public:
    Event<IConnection&> Connected;
    Event<IConnection&> ConnectFailed;  // once, instead of `Connected`
    Event<IConnection&> Disconnected;   // once; also by `Dispose`
    // Raised instead of `Disconnected` when an error on this side ends the connection.
    Event<IConnection&, std::string_view> Errored;
    Event<IConnection&, std::string_view> DataReceived;  // the bytes are valid during the call
    Event<IConnection&> DataSent;

    IConnection();
    virtual void Connect(std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) = 0;
    virtual void Update() = 0;  // once a frame
    virtual bool IsConnected() const = 0;
    virtual int Send(std::string_view bytes) = 0;  // returns how many bytes it has taken, or -1
    void Dispose() override;                       // an override closes the connection first, then calls this
    void SilentDispose();                          // without `Disconnected`

    // Sends the data now and then every `intervalSeconds` while it is connected, even when the main thread is busy.
    // Only for classes whose `Send` may be called from any thread.
    RepeatingSendHandle SendRepeating(std::string data, float intervalSeconds);
    void ClearRepeating(RepeatingSendHandle handle);
    void ClearAllRepeating();

    bool HasTimedOut() const { return mHasTimedOut; }
    bool ClosedRemotely() const { return mClosedRemotely; }
    const std::string& ConnectionDetails() const { return mConnectionDetails; }  // "[host][address][port]"
    const std::string& SocketIdentifier() const { return mLogTag; }              // "[socket:7]"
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
