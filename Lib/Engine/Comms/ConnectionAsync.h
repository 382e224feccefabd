#pragma once
#include "Lib/Engine/Comms/IConnection.h"

namespace qd {

class Stream;

// A socket whose work is done by the network's thread. Each attempt to connect needs a new object. `Send` may be called
// from any thread.
class ConnectionAsync : public IConnection {
public:
    ConnectionAsync() : ConnectionAsync(false) {}
    void Connect(std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) override;
    void Update() override;
    bool IsConnected() const override { return mIsOpen; }
    int Send(std::string_view bytes) override;
    void Dispose() override;
protected:
    explicit ConnectionAsync(bool isEncrypted) : mIsEncrypted(isEncrypted) {}
private:
    struct Inbox;
    struct Handler;
    const bool mIsEncrypted;
    std::shared_ptr<Inbox> mInbox;
    Ref<Stream> mStream;  // never replaced, since other threads send through it
    std::atomic<bool> mIsOpen = false;
    std::string mReceived;
};

// The same over TLS. The server's certificate must be valid for the host name, or for the address if there is no host
// name.
class ConnectionAsyncEncrypted : public ConnectionAsync {
public:
    ConnectionAsyncEncrypted() : ConnectionAsync(true) {}
};

}  // namespace qd
