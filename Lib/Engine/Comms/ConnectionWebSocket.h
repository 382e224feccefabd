#pragma once
#include "Lib/Engine/Comms/ConnectionAsync.h"
#include "Platform/Net/WebSocket.h"

namespace qd {

// An encrypted web socket. Each `Send` sends one message. Each `Update` passes at most one message to `DataReceived`.
class ConnectionWebSocket : public IConnection {
public:
    std::string UriPath = "/";  // must be set before `Connect`
    // If `hostIP` is empty, the host name is looked up.
    void Connect(std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) override;
    void Update() override;
    bool IsConnected() const override { return mIsOpen; }
    int Send(std::string_view bytes) override;  // any thread may call this
    void Dispose() override;
private:
    void ResponseOnAddresses(const std::vector<std::string>& ips);
    void ResponseOnConnected();
    void ResponseOnData(IConnection&, std::string_view bytes) { mCodec.Add(bytes); }
    void ResponseOnEnd() { mHasEnded = true; }
    void End();
    const Ref<ConnectionAsyncEncrypted> mSocket = New<ConnectionAsyncEncrypted>();
    WebSocketCodec mCodec;
    std::string mHostName, mGreeting, mMessage, mAnswer;
    int mPort = 0, mTimeout = 0;
    std::atomic<bool> mIsOpen = false;
    // whether the connection has ended or couldn't be opened; some messages may not have been passed on yet
    bool mHasEnded = false;
    bool mHasFailed = false;
};

}  // namespace qd
