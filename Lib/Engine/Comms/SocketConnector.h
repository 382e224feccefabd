#pragma once
#include "Lib/Engine/Comms/GameConnectionAnalytics.h"
#include "Lib/Engine/Comms/IConnection.h"

namespace qd {

struct SocketDescOut {
    int Id;
    Ref<IConnection> Socket;
    std::string RemoteIP;
    int Port;
    int SuccessfulIPIndex, SuccessfulPortIndex;
};

// Tries several addresses and ports one after another. The time limit becomes longer with each attempt. Main thread.
class SocketConnector : public Disposable {
public:
    struct SocketDescIn {
        std::string Hostname;
        std::vector<std::string> RemoteIPList;
        std::vector<int> PortList;
        // the indices of the address and the port that are tried first
        int IPIndexOffset, PortIndexOffset;
        bool IsEncrypted;
        bool IsThreaded = true;  // encrypted sockets ignore this and always use the network's thread
    };
    SocketConnector(int id, SocketDescIn desc);
    Event<const SocketDescOut&> OnComplete;
    Event<std::string_view> OnEverySocketConnectFailed;  // raised for each address of which no port could be reached

    void Continue();  // begins; call it again after `OnComplete` to look for another socket
    void Update();
    bool IsExhausted() const { return mIPsTried == std::ssize(mDesc.RemoteIPList); }
    void Dispose() override;  // also ends the current attempt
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

// Finds a server's addresses, and tries the IPv4 and IPv6 addresses at the same time. `Update` raises the events. Main
// thread.
class ParallelSocketConnector : public Disposable {
public:
    struct Server {
        // `FallbackIP` is used if the host name is empty or "error".
        std::string Hostname, FallbackIP;
        std::vector<int> Ports;
        bool IsEncrypted;
    };
    ParallelSocketConnector(std::string_view logTag, Server server, GameConnectionAnalytics& analytics);
    Event<const SocketDescOut&> OnComplete;
    Event<> OnFailed;  // raised after all addresses and ports have failed

    void Start();     // begins with the address and port that worked last time
    void Continue();  // looks for another socket
    void Cleanup();   // ends all attempts; call this once a socket works
    void Update();
    void Dispose() override;
private:
    void ConnectToFastest(const std::vector<std::string>& resolved, int race);
    void ResponseOnComplete(const SocketDescOut& result);
    void ResponseOnEverySocketConnectFailed(std::string_view ip);

    const std::string mLogTag;
    const Server mServer;
    // Belongs to the owner of this connector, and exists until the connector has been disposed.
    GameConnectionAnalytics& mAnalytics;
    std::string mAnalyticHostname;
    std::vector<Ref<SocketConnector>> mActiveConnectors;  // one for IPv4, one for IPv6
    int mRace = 0;  // counts the calls of `Start`, to ignore results of earlier calls
    bool mHasAddresses = false, mHasFailed = false;
    int mSuccessfulIpOffset = 0, mSuccessfulPortOffset = 0;
};

}  // namespace qd
