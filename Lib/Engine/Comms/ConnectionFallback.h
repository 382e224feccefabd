#pragma once
#include "Lib/Engine/Comms/IConnection.h"
#include <mutex>

namespace qd {

// A socket that needs no thread of its own. `Update` connects and reads. `Send` waits until the operating system has
// taken the bytes. Never encrypted.
class ConnectionFallback : public IConnection {
public:
    static constexpr size_t BUFFER_SIZE = 16384;
    static constexpr int MAX_CHUNKS = 64;  // the maximum number of blocks of `BUFFER_SIZE` that one `Update` reads
    ~ConnectionFallback() override { Close(); }
    void Connect(std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) override;
    void Update() override;
    bool IsConnected() const override { return mIsOpen; }
    int Send(std::string_view bytes) override;  // any thread may call this
    void Dispose() override;
private:
    void PollConnected();
    void Receive();
    void Close();
    int mSocket = -1;  // -1 if there is no socket
    double mDeadline = 0;
    std::atomic<bool> mIsOpen = false, mHasSent = false;
    bool mHasFailed = false;
    std::mutex mSendLock;
};

}  // namespace qd
