/*
 * Takes a server connection from the search for a socket to its end. The connector delivers open
 * sockets, which queue up while one at a time gets a first ping; a pong makes that socket the
 * lasting connection, and a failure or timeout moves on to the next. From then on received bytes
 * are cut into messages for the derived class, while a response timer leads from a warning and an
 * investigating ping to disposal. One flag, reset by each `Connect`, lets only the first ending be
 * reported.
 */
#include "Lib/Engine/Comms/GameConnection.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"

namespace qd {

static constexpr Logger serverLog = Log::GetLoggerForClass<GameConnection>();

GameConnection::GameConnection(FrameLimits limits, bool isEncrypted) : mLimits(limits), mIsEncrypted(isEncrypted) {}

GameConnection::~GameConnection() = default;

bool GameConnection::IsConnected() const { return mConnection && mConnection->IsConnected(); }

std::string GameConnection::ConnectionDetails() const { return mConnection ? mConnection->ConnectionDetails() : ""; }

bool GameConnection::ClosedRemotely() const { return mConnection && mConnection->ClosedRemotely(); }

// ---- Finding a socket that answers ----

void GameConnection::ConnectToServer(std::string_view ip, std::string_view hostname, std::vector<int> ports) {
    serverLog.Trace(ConnectionType(), " ConnectToServer hostname: ", hostname, ", ip: ", ip);
    mHostName = hostname;
    mRemoteIP = ip;
    SafeDispose(mConnector);
    mConnector = New<ParallelSocketConnector>(ConnectionType(),
        ParallelSocketConnector::Server{mHostName, mRemoteIP, std::move(ports), mIsEncrypted}, mConnectionAnalytics);
    mConnector->OnComplete.Add<&GameConnection::ResponseOnSocket>(this);
    mConnector->OnFailed.Add<&GameConnection::ResponseOnNoSocket>(this);
    Connect();
}

// Can be called repeatedly for the same server. It drops the current socket and the queued ones,
// and resets the notice flag so that the new attempt can report its own ending. It does nothing
// before `ConnectToServer` or after `Dispose`.
void GameConnection::Connect() {
    if (IsDisposed() || !mConnector) return;
    DisposeConnection();
    DisposePending();
    mDiscoveryPingReceived = mIsNoticeGiven = false;
    mConnector->Start();
}

void GameConnection::ResponseOnSocket(const SocketDescOut& result) {
    serverLog.Info(ConnectionType(), " OnConnectorComplete ID: [", result.Id, "] successful [", result.RemoteIP, "][",
        result.Port, "]");
    mPendingOpenConnections.push_back(result);
    // Only one socket is tried at a time. One that opens meanwhile stays queued until
    // `TryNextConnection` takes it.
    if (!mConnection) TryNextConnection();
}

void GameConnection::ResponseOnNoSocket() {
    // The socket in use may still answer. If it fails before its first pong, `TryNextConnection`
    // goes back to the connector, so the attempt doesn't end here.
    if (mConnection)
        return serverLog.Warn(ConnectionType(), " Connector failed but is still working on a successful connection");
    serverLog.Error(ConnectionType(), " Could not connection on any connections");
    if (TakeNotice()) HandleConnectionFailed();
}

void GameConnection::TryNextConnection() {
    if (mPendingOpenConnections.empty()) return mConnector->Continue();
    mConnection = mPendingOpenConnections.front().Socket;
    // Replaces the address given to `ConnectToServer`, so that `RemoteIP` and the later
    // reachability test refer to the socket in use.
    mRemoteIP = mPendingOpenConnections.front().RemoteIP;
    mPendingOpenConnections.pop_front();
    mConnection->DataReceived.Add<&GameConnection::ResponseOnData>(this);
    mConnection->DataSent.Add<&GameConnection::ResponseOnSent>(this);
    mConnection->Errored.Add<&GameConnection::ResponseOnError>(this);
    mConnection->Disconnected.Add<&GameConnection::ResponseOnDisconnect>(this);
    // Each socket gets a new reader. Otherwise the start of a message cut off on the last socket
    // would be joined to the first bytes of this one.
    mBuffer.emplace(mLimits);
    mWaitingCounted = 0;
    PingServer(PingType::DISCOVERY);
}

// If a socket fails before the server's first answer, the next address is tried instead of reporting an error.
void GameConnection::TryAnotherInstead(std::string_view why) {
    // Must come first, as `DisposeConnection` clears `mConnection`.
    serverLog.Warn(ConnectionType(), " No answer to the first ping: ", why, " ", mConnection->SocketIdentifier());
    DisposeConnection();
    TryNextConnection();
}

void GameConnection::DisposeConnection() {
    mWaitingForInitialPing = mWarningMessageLogged = false;
    mResponseTimer.Stop();
    // The member is cleared before the socket is disposed of, so code that runs during the
    // disposal already finds no connection. `ResponseOnData` compares its socket with this member
    // to notice the change.
    if (const auto connection = std::exchange(mConnection, nullptr)) connection->SilentDispose();
}

void GameConnection::DisposePending() {
    for (const auto& pending : std::exchange(mPendingOpenConnections, {})) pending.Socket->SilentDispose();
}

// ---- Messages ----

void GameConnection::ResponseOnData(IConnection& socket, std::string_view bytes) {
    mBuffer->Add(bytes);
    bool hasProgress = false;
    std::string_view message;
    for (;;) {
        const FrameResult result = mBuffer->Next(MessagePacking(), message);
        if (result == FrameResult::INCOMPLETE) break;
        if (result == FrameResult::BROKEN) return EndWithError("a message's length is none, or too large");
        if (result == FrameResult::MESSAGE && HandleMessage(message)) hasProgress = true;
        else if (mConnection.Get() == &socket) OnBadMessage();
        // A handler of the message may have closed the connection or opened a new one.
        if (mConnection.Get() != &socket || socket.IsDisposed()) return;
    }
    // A server counts as working when it sends a whole message, or at least this many bytes of a long message. Fewer
    // bytes prove nothing, as a server that hangs may still send a byte now and then.
    constexpr size_t PROGRESS_BYTES = 1024;
    // If 3000 bytes were waiting at the last count, 4023 prove nothing, while 4024 are enough and
    // become the new mark. A whole message also sets the mark anew, which may lower it.
    if (!hasProgress && mBuffer->Waiting() < mWaitingCounted + PROGRESS_BYTES) return;
    mWaitingCounted = mBuffer->Waiting();
    // Until the first pong the timer must keep running from the discovery ping, or other traffic
    // could put off the timeout. The pong itself gets past this line, as `HandlePong` has cleared
    // the flag by then.
    if (mWaitingForInitialPing) return;
    // Progress restarts the wait if an answer is still due, and ends it otherwise.
    AwaitsAnswer() ? mResponseTimer.Start() : mResponseTimer.Stop();
    NetworkStable = true;
    mWarningMessageLogged = false;
}

void GameConnection::ResponseOnSent() {
    // A running timer is left alone. If each send restarted it, a client that keeps sending would
    // never notice a silent server.
    if (!mResponseTimer.IsRunning()) mResponseTimer.Start();
}

// ---- Pings ----

void GameConnection::PingServer(PingType type) {
    serverLog.Info(ConnectionType(), " PingServer - ", type);
    // The timer runs while an answer is missing. A ping of the type `SAMPLE` only measures the time and doesn't restart
    // the timer, so that the client notices if the server hangs.
    if (type != PingType::SAMPLE || !mResponseTimer.IsRunning()) mResponseTimer.Start();
    if (type == PingType::DISCOVERY) {
        mWaitingForInitialPing = true;
        CommsEvents::OnItemFinishedLoading.Raise(1);
    }
    if (type == PingType::INVESTIGATE) PerformInternetTest();
    // Measures one ping at a time: a ping sent during a measurement doesn't restart it, so the
    // next pong completes the older sample. A discovery ping does restart it, because it goes to a
    // new socket and the old pong can't arrive any more.
    if (!mAveragePingTimer.IsRunning() || type == PingType::DISCOVERY) mAveragePingTimer.Start();
    else serverLog.Warn("Overlapped Ping Timer for Game Connection. Results for this sample may be incorrect");
    PingServerInternal();
}

void GameConnection::HandlePong() {
    if (mAveragePingTimer.IsRunning()) mAveragePingTimer.Stop();
    serverLog.Info(ConnectionType(), " Received Pong. Average time: ", mAveragePingTimer.GetAverage());
    // Only the first pong on a socket completes the discovery. Later ones just raise
    // `OnPingResponse`.
    if (!std::exchange(mWaitingForInitialPing, false)) return OnPingResponse.Raise();
    serverLog.Info(
        ConnectionType(), " Discovery Ping Received. Connection Successful ", mConnection->SocketIdentifier());
    mDiscoveryPingReceived = true;
    // The search ends before `OnConnected` is raised, so its handlers find only the chosen socket
    // left.
    mConnector->Cleanup();
    DisposePending();
    OnConnected.Raise();
}

void GameConnection::CheckResponseTimers() {
    using namespace ConnectionConfig;
    const int64_t elapsed = mResponseTimer.GetRunningTime();  // 0 if no answer is missing
    // Without a first pong there is neither a warning nor an investigation. The socket is given up
    // after `PING_TIMEOUT` and the next one is tried.
    if (mWaitingForInitialPing) {
        if (elapsed > PING_TIMEOUT) TryAnotherInstead("timed out");
        return;
    }
    if (elapsed > UNSTABLE_NETWORK_TIMEOUT) NetworkStable = false;
    // One silence causes one investigation. The flag stays set until progress or a change of
    // socket clears it, and meanwhile the other branch decides when to give up.
    if (!mWarningMessageLogged) {
        if (elapsed <= RESPONSE_TIMEOUT_WARNING) return;
        mWarningMessageLogged = true;
        serverLog.Info(ConnectionType(), " Connection Warning at elapsed: ", elapsed);
        PingServer(PingType::INVESTIGATE);
        mElapsedTimeWhenInvestigatePingSent = elapsed;
    } else if (elapsed > mElapsedTimeWhenInvestigatePingSent + PING_TIMEOUT) {
        serverLog.Warn(ConnectionType(), " Investigate Ping sent with no response. Elapsed: ", elapsed);
        // Disposes of this whole object and not just the socket, so a later `Connect` does
        // nothing. `OnDisconnect` follows from there, unless an ending was already reported.
        Dispose();
    }
}

// ---- Testing whether the internet or only the server is unreachable ----

void GameConnection::PerformInternetTest() {
    // Tests of an earlier investigation are dropped, so that their results can't be mixed with
    // those of the new one.
    SafeDispose(mRootNameServerReachabilityTest);
    SafeDispose(mServerReachabilityTest);
    m3rdPartyServerReachable = false;
    mRootNameServerReachabilityTest = New<InternetConnectionTest>();
    mRootNameServerReachabilityTest->Init();
    mServerReachabilityTest = New<InternetConnectionTest>();
    mServerReachabilityTest->Init(mRemoteIP);
}

void GameConnection::CheckInternetTests() {
    using State = InternetConnectionTest::TestState;
    auto isSuccessful = [](Ref<InternetConnectionTest>& test, std::string_view name) {
        // A missing test counts as still working, so nothing is logged before the first
        // investigation.
        const State state = test ? test->Update() : State::Working;
        if (state == State::Working) return false;
        serverLog.Info("Internet Availability Test (", name, ") Complete: ", state);
        SafeDispose(test);
        return state == State::Successful;
    };
    if (isSuccessful(mRootNameServerReachabilityTest, "Root Name Servers")) m3rdPartyServerReachable = true;
    // This result is only logged. Nothing else depends on it.
    isSuccessful(mServerReachabilityTest, "Ivra Servers");
}

// ---- Ending the connection ----

void GameConnection::ResponseOnError(IConnection&, std::string_view problem) { EndWithError(problem); }

void GameConnection::EndWithError(std::string_view problem) {
    // Before the first pong a fault concerns this socket alone, so the search goes on and no
    // ending is reported.
    if (mWaitingForInitialPing) return TryAnotherInstead(problem);
    serverLog.Error(ConnectionType(), " OnConnectionError: ", problem);
    // If the timer kept running, `CheckResponseTimers` would take the closed socket for a silent
    // server.
    mResponseTimer.Stop();
    // The disposed socket stays in `mConnection`, which stops the loop in `ResponseOnData` through
    // `IsDisposed`. The next `Connect` clears it.
    if (mConnection) mConnection->SilentDispose();
    if (TakeNotice()) OnConnectionError(problem);
}

void GameConnection::ResponseOnDisconnect() {
    if (mWaitingForInitialPing) return TryAnotherInstead("closed by the server");
    mResponseTimer.Stop();
    if (TakeNotice()) OnDisconnect();
}

void GameConnection::OnDisconnect() {
    if (UserTriggeredDisconnect) return;
    serverLog.Info(ConnectionType(), " User Disconnected. Average Ping Time: ", mAveragePingTimer.GetAverage(),
        ", 3rd Party Reachable: ", m3rdPartyServerReachable, ", ClosedRemotely: ", ClosedRemotely());
    serverLog.Remote("INFO.GameConnection.OnDisconnect", ConnectionType(), " User Disconnected");
}

// Returns true for the first ending since the last `Connect` and false for those after it. For
// example, an error followed by `Dispose` calls `OnConnectionError`, but not `OnDisconnect` as
// well.
bool GameConnection::TakeNotice() { return !std::exchange(mIsNoticeGiven, true); }

void GameConnection::ForceDispose() {
    // Uses `Dispose` where the other methods use `SilentDispose`, because this closing is meant to
    // be reported. The local reference holds the socket even if a handler clears `mConnection`.
    if (const auto connection = mConnection) connection->Dispose();
}

void GameConnection::Dispose() {
    if (IsDisposed()) return;
    // Comes first, so that a nested call returns at once and `Connect` can't start a new search
    // while the parts are being taken down.
    Disposable::Dispose();
    SafeDispose(mConnector);
    SafeDispose(mRootNameServerReachabilityTest);
    SafeDispose(mServerReachabilityTest);
    DisposePending();
    DisposeConnection();
    if (TakeNotice()) OnDisconnect();
}

void GameConnection::Update() {
    if (mConnector) mConnector->Update();
    if (const auto connection = mConnection) connection->Update();
    // Events raised by the two updates above may have disposed of this object, and then no test or
    // timer may act on it.
    if (IsDisposed()) return;
    CheckInternetTests();
    CheckResponseTimers();
}

}  // namespace qd
