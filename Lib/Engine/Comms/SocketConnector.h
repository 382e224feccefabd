#pragma once
#include "Lib/Engine/Comms/GameConnectionAnalytics.h"
#include "Lib/Engine/Comms/IConnection.h"

namespace qd {

// What a connector reports when it has opened a socket.
struct SocketDescOut {
    int Id;                   // the id of the connector
    Ref<IConnection> Socket;  // a connected socket
    std::string RemoteIP;
    int Port;
    int SuccessfulIPIndex, SuccessfulPortIndex;
};

// Tries the ports of some addresses one after the other, each with a longer timeout than the last. Main thread.
class SocketConnector : public Disposable {
public:
    struct SocketDescIn {
        std::string Hostname;
        std::vector<std::string> RemoteIPList;
        std::vector<int> PortList;
        int IPIndexOffset, PortIndexOffset;  // where to begin; all addresses and ports are tried
        bool IsEncrypted;
        bool IsThreaded = true;  // encrypted sockets always have a thread
    };
    SocketConnector(int id, SocketDescIn desc);
    Event<const SocketDescOut&> OnComplete;
    Event<std::string_view> OnEverySocketConnectFailed;  // the ports of this address are used up

    void Continue();  // begins, or goes on after a success
    void Update();
    bool IsExhausted() const { return mIPsTried == std::ssize(mDesc.RemoteIPList); }
    void Dispose() override;  // also ends the present attempt
private:
    void TryConnect();
    void TryNext();
    void ResponseOnConnect();
    void ResponseOnConnectFailed();
    const std::string& CurrentIP() const { return mDesc.RemoteIPList[mDesc.IPIndexOffset]; }
    int CurrentPort() const { return mDesc.PortList[mDesc.PortIndexOffset]; }

    const int mId;
    SocketDescIn mDesc;
    int mIPsTried = 0, mPortsTried = 0;
    int mCurrentTimeout = ConnectionConfig::SOCKET_TIMEOUT_MS;
    Ref<IConnection> mAttempt;
    bool mHasBegun = false;
};

// Finds a server's addresses and tries those of IPv4 and IPv6 side by side. Main thread; events come from `Update`.
class ParallelSocketConnector : public Disposable {
public:
    struct Server {
        // without a host name, or if it is "error", only the address is used
        std::string Hostname, FallbackIP;
        std::vector<int> Ports;
        bool IsEncrypted;
    };
    ParallelSocketConnector(std::string_view logTag, Server server, GameConnectionAnalytics& analytics);
    Event<const SocketDescOut&> OnComplete;
    Event<> OnFailed;  // all addresses and ports were tried

    void Start();     // begins anew, with the address and port that worked last time
    void Continue();  // looks for another socket
    void Cleanup();   // ends all attempts, once no other socket is needed
    void Update();
    void Dispose() override;
private:
    void Race(const std::vector<std::string>& resolved, int race);
    void ResponseOnComplete(const SocketDescOut& result);
    void ResponseOnEverySocketConnectFailed(std::string_view ip);

    const std::string mLogTag;
    const Server mServer;
    GameConnectionAnalytics& mAnalytics;  // belongs to the owner, who disposes this connector first
    std::string mAnalyticHostname;
    std::vector<Ref<SocketConnector>> mActiveConnectors;  // one for each address family
    int mRace = 0;  // counts the calls of `Start`, to ignore addresses that arrive for an earlier one
    bool mHasAddresses = false, mHasFailed = false;
    int mSuccessfulIpOffset = 0, mSuccessfulPortOffset = 0;
};

}  // namespace qd
