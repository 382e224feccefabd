#pragma once
#include "Lib/Core/Utils/Timers.h"
#include "Lib/Engine/Comms/SocketConnector.h"
#include "QDProto/Framing.h"
#include <deque>
#include <optional>

namespace qd {

class InternetConnectionTest;

// A connection to one server. It tries all of the server's addresses and ports, and keeps the first socket on which a
// ping is answered. Later it regularly checks that the server still answers. `Update` raises all events. Main thread.
class GameConnection : public Disposable {
public:
    enum class PingType { DISCOVERY, INVESTIGATE, KEEPALIVE, SAMPLE };

    Event<> OnConnected;     // the server has answered for the first time
    Event<> OnPingResponse;  // the server has answered a later ping

    // Finds the server by its `hostname`, or uses the address `ip` if there is no such host. Servers without a valid
    // name have the `hostname` "error".
    void ConnectToServer(std::string_view ip, std::string_view hostname, std::vector<int> ports);
    virtual void Update();  // call this once a frame
    void PingServer(PingType type);
    void ForceDispose();  // closes the socket, which is reported as a lost connection
    void Dispose() override;

    bool IsConnected() const;  // true even if the server hasn't answered yet
    const std::string& HostName() const { return mHostName; }
    const std::string& RemoteIP() const { return mRemoteIP; }
    std::string ConnectionDetails() const;  // such as "[host][address][port]"
    bool ClosedRemotely() const;
    bool NetworkStable = true;  // false while the server's answer is late
    // Set this before you close the connection on purpose, so that it isn't reported as lost.
    bool UserTriggeredDisconnect = false;

protected:
    GameConnection(FrameLimits limits, bool isEncrypted);
    ~GameConnection() override;

    // ---- Functions for derived classes, one for each kind of server ----
    virtual std::string_view ConnectionType() const = 0;  // for the log, such as "[GatewayConnection]"
    // Sends a ping in the format of this server. Call `HandlePong` when the answer arrives.
    virtual void PingServerInternal() = 0;
    // Handles one message, without the length in front of it. Returns false if the message is invalid.
    [[nodiscard]] virtual bool HandleMessage(std::string_view bytes) = 0;
    virtual Packing MessagePacking() const { return Packing::PLAIN; }  // whether the next message may be compressed
    virtual void OnBadMessage() {}  // called after an invalid message, which is ignored
    // Exactly one of the next three functions is called at the end of each connection.
    virtual void HandleConnectionFailed() = 0;  // all addresses and ports have failed
    // an invalid answer, or an error on this device
    virtual void OnConnectionError(std::string_view problem) = 0;
    // The connection was lost or closed. Reports this, unless `UserTriggeredDisconnect` is set.
    virtual void OnDisconnect();

    virtual void Connect();  // connects again to the server that was given to `ConnectToServer`
    virtual void HandlePong();
    // Whether the server has to answer something, no matter what else it sends meanwhile.
    virtual bool AwaitsAnswer() const { return mAveragePingTimer.IsRunning(); }
    virtual void DisposeConnection();
    void EndWithError(std::string_view problem);  // closes the connection and calls `OnConnectionError`
    bool IsDiscovered() const { return mDiscoveryPingReceived; }

    Ref<IConnection> mConnection;
    AveragingTimer mAveragePingTimer;
    GameConnectionAnalytics mConnectionAnalytics;

private:
    void ResponseOnSocket(const SocketDescOut& result);
    void ResponseOnNoSocket();
    void ResponseOnData(IConnection& socket, std::string_view bytes);
    void ResponseOnSent();
    void ResponseOnError(IConnection& socket, std::string_view problem);
    void ResponseOnDisconnect();
    void TryNextConnection();
    void TryAnotherInstead(std::string_view why);
    void DisposePending();
    void CheckResponseTimers();
    void PerformInternetTest();
    void CheckInternetTests();
    bool TakeNotice();

    const FrameLimits mLimits;
    const bool mIsEncrypted;
    std::string mHostName, mRemoteIP;
    Ref<ParallelSocketConnector> mConnector;
    std::deque<SocketDescOut> mPendingOpenConnections;  // sockets that are connected, but haven't sent a ping yet
    std::optional<FrameReader> mBuffer;
    // the number of bytes in `mBuffer` when the server last counted as working
    size_t mWaitingCounted = 0;

    SimpleTimer mResponseTimer;  // runs while an answer is missing
    bool mWaitingForInitialPing = false, mDiscoveryPingReceived = false;
    bool mWarningMessageLogged = false, mIsNoticeGiven = false;
    int64_t mElapsedTimeWhenInvestigatePingSent = 0;
    Ref<InternetConnectionTest> mRootNameServerReachabilityTest, mServerReachabilityTest;
    bool m3rdPartyServerReachable = false;
};

}  // namespace qd
