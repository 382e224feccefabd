#pragma once
#include "Lib/Engine/Comms/ConnectionAsync.h"
#include "Platform/Net/WebSocket.h"

namespace qd {

// A web socket, always encrypted. Each `Send` is one message. Each `Update` raises `DataReceived` once at most, with
// one message.
class ConnectionWebSocket : public IConnection {
public:
    std::string UriPath = "/";  // set it before `Connect`
    // Looks up the host when `hostIP` is empty.
    void Connect(std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) override;
    void Update() override;
    bool IsConnected() const override { return mIsOpen; }
    int Send(std::string_view bytes) override;  // any thread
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
    bool mHasEnded = false;  // the stream has ended, but messages may be left
    bool mHasFailed = false;
};

}  // namespace qd
