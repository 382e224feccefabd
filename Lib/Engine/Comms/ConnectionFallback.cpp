#include "Lib/Engine/Comms/ConnectionFallback.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Clock.h"
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace qd {

static constexpr Logger fallbackLog = Log::GetLoggerForClass<ConnectionFallback>();

void ConnectionFallback::Connect(
    std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) {
    fallbackLog.Info(
        SocketIdentifier(), " Connecting with Single Threaded Sockets: ", hostName, " - ", hostIP, ":", port);
    SetTarget(hostName, hostIP, port);
    mDeadline = Clock::Seconds() + connectTimeoutMillis / 1000.0;
    addrinfo hints{}, *address = nullptr;
    hints.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    hints.ai_socktype = SOCK_STREAM;
    // A failure leaves `mSocket` at -1, which the next `Update` reports.
    if (getaddrinfo(std::string(hostIP).c_str(), ToText(port).c_str(), &hints, &address) != 0) return;
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> owner(address, freeaddrinfo);
    mSocket = socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int yes = 1;
    setsockopt(mSocket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    if (connect(mSocket, address->ai_addr, address->ai_addrlen) != 0 && errno != EINPROGRESS) Close();
}

void ConnectionFallback::Update() {
    if (IsDisposed() || mHasFailed) return;
    if (mIsOpen) Receive();
    else PollConnected();
}

void ConnectionFallback::PollConnected() {
    pollfd state{mSocket, POLLOUT, 0};
    if (mSocket >= 0 && poll(&state, 1, 0) == 0 && Clock::Seconds() < mDeadline) return;
    int error = ETIMEDOUT;
    socklen_t size = sizeof error;
    if (mSocket >= 0 && state.revents) getsockopt(mSocket, SOL_SOCKET, SO_ERROR, &error, &size);
    mIsOpen = mSocket >= 0 && error == 0;
    if (mIsOpen) return Connected.Raise(*this);
    fallbackLog.Warn(SocketIdentifier(), " Connect Failed");
    mHasTimedOut = mSocket >= 0 && error == ETIMEDOUT;
    mHasFailed = true;
    Close();
    ConnectFailed.Raise(*this);
}

void ConnectionFallback::Receive() {
    char bytes[BUFFER_SIZE];
    if (mHasSent.exchange(false)) DataSent.Raise(*this);
    for (int chunk = 0; chunk < MAX_CHUNKS && !IsDisposed(); ++chunk) {
        const ssize_t count = recv(mSocket, bytes, sizeof bytes, 0);
        if (count > 0) {
            DataReceived.Raise(*this, {bytes, static_cast<size_t>(count)});
            continue;
        }
        if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
        mClosedRemotely = true;
        Dispose();
    }
}

int ConnectionFallback::Send(std::string_view bytes) {
    std::lock_guard lock(mSendLock);
    if (!mIsOpen) return -1;
    size_t sent = 0;
    while (sent < bytes.size()) {
        const ssize_t count = send(mSocket, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
        if (count >= 0) {
            sent += static_cast<size_t>(count);
            continue;
        }
        pollfd state{mSocket, POLLOUT, 0};
        if (errno != EINTR && (errno != EAGAIN || poll(&state, 1, ConnectionConfig::SOCKET_TIMEOUT_MS) != 1)) {
            // The server would otherwise receive half a message. The next `Update` reports that the connection is
            // closed.
            shutdown(mSocket, SHUT_RDWR);
            break;
        }
    }
    mHasSent = true;
    return static_cast<int>(sent);
}

void ConnectionFallback::Close() {
    std::lock_guard lock(mSendLock);
    mIsOpen = false;
    if (mSocket >= 0) close(std::exchange(mSocket, -1));
}

void ConnectionFallback::Dispose() {
    if (IsDisposed()) return;
    Close();
    IConnection::Dispose();
}

}  // namespace qd
