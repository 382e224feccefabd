#pragma once
#include "Lib/Core/Utils/Timers.h"
#include "Lib/Engine/Comms/SocketConnector.h"
#include "QDProto/Framing.h"
#include <deque>
#include <optional>

namespace qd {

class InternetConnectionTest;

// A long-lived connection to one server. It tries all of the server's addresses and ports, keeps the first socket that
// answers a ping, and from then on checks that the server still answers. All events come from `Update`: first the
// messages, and at the end of each connection one report that it failed or was lost. Main thread.
class GameConnection : public Disposable {
public:
    enum class PingType { DISCOVERY, INVESTIGATE, KEEPALIVE, SAMPLE };

    Event<> OnConnected;     // the server has answered
    Event<> OnPingResponse;  // the server has answered again

    // `ip` is used when the host isn't found, or when `hostname` is "error".
    void ConnectToServer(std::string_view ip, std::string_view hostname, std::vector<int> ports);
    virtual void Update();  // once a frame
    void PingServer(PingType type);
    void ForceDispose();  // ends the socket as if the connection had been lost
    void Dispose() override;

    bool IsConnected() const;  // true also before the server's first answer
    const std::string& HostName() const { return mHostName; }
    const std::string& RemoteIP() const { return mRemoteIP; }  // the address of the present socket
    std::string ConnectionDetails() const;                     // "[host][address][port]"
    bool ClosedRemotely() const;
    bool NetworkStable = true;  // false while an answer is overdue
    // set it before you end the connection on purpose, so that this isn't reported as a loss
    bool UserTriggeredDisconnect = false;

protected:
    GameConnection(FrameLimits limits, bool isEncrypted);
    ~GameConnection() override;

    // ---- Functions for derived classes, one for each kind of server ----
    virtual std::string_view ConnectionType() const = 0;  // "[GatewayConnection]", for logs
    // sends a ping in the server's own format, and calls `HandlePong` when the answer comes
    virtual void PingServerInternal() = 0;
    // Handles one frame of the stream, without its length. False when it isn't a message of this server.
    [[nodiscard]] virtual bool HandleMessage(std::string_view bytes) = 0;
    virtual Packing MessagePacking() const { return Packing::PLAIN; }  // how the next frame is packed
    virtual void OnBadMessage() {}  // called when a frame was dropped because it can't be read
    // Each connection ends with one of these three calls. No other call follows.
    virtual void HandleConnectionFailed() = 0;                     // no address and port has answered
    virtual void OnConnectionError(std::string_view problem) = 0;  // the server or this side broke a rule
    // The connection was lost or disposed. Reports this, unless `UserTriggeredDisconnect` is set.
    virtual void OnDisconnect();

    virtual void Connect();  // connects anew to what `ConnectToServer` was given
    virtual void HandlePong();
    virtual void DisposeConnection();             // releases the present socket
    void EndWithError(std::string_view problem);  // leads to `OnConnectionError`
    bool IsDiscovered() const { return mDiscoveryPingReceived; }

    Ref<IConnection> mConnection;      // the present socket, or none
    AveragingTimer mAveragePingTimer;  // measures the time from a ping to its answer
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
    std::deque<SocketDescOut> mPendingOpenConnections;  // connected sockets that haven't been pinged yet
    std::optional<FrameReader> mBuffer;
    // how many bytes of an unfinished frame have already counted as an answer
    size_t mWaitingCounted = 0;

    SimpleTimer mResponseTimer;  // runs while the server owes an answer
    bool mWaitingForInitialPing = false, mDiscoveryPingReceived = false;
    bool mWarningMessageLogged = false, mIsNoticeGiven = false;
    int64_t mElapsedTimeWhenInvestigatePingSent = 0;
    Ref<InternetConnectionTest> mRootNameServerReachabilityTest, mServerReachabilityTest;
    bool m3rdPartyServerReachable = false;
};

}  // namespace qd
