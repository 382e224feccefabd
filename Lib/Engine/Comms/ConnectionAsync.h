#pragma once
#include "Lib/Engine/Comms/IConnection.h"

namespace qd {

class Stream;

// A socket that is read and written on the network's thread. Create a new object for each attempt to connect. Any
// thread may call `Send`.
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
    Ref<Stream> mStream;  // set only once, since other threads use it to send
    std::atomic<bool> mIsOpen = false;
    std::string mReceived;
};

// An encrypted connection. The server's certificate must be valid for the host name, or for the address if there is no
// host name.
class ConnectionAsyncEncrypted : public ConnectionAsync {
public:
    ConnectionAsyncEncrypted() : ConnectionAsync(true) {}
};

}  // namespace qd
