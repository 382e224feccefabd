#include "Lib/Engine/Comms/IConnection.h"
#include "Lib/Core/Logger.h"
#include "Platform/Net/Network.h"

namespace qd {

static constexpr Logger connectionLog = Log::GetLoggerForClass<IConnection>();

int ConnectionConfig::GetNextConnectionID() {
    static std::atomic<int> sNext = 0;
    return sNext++;
}

RepeatingSendHandle RepeatingSendHandle::Create() {
    static std::atomic<int> sLast = 0;
    return {++sLast};
}

// ---- RepeatingSend ----

// Sends a message again and again, on the network's thread, so that a busy main thread doesn't delay it.
class RepeatingSend : public ZelObject {
public:
    RepeatingSend(IConnection& connection, std::string data, double intervalSeconds)
        : Handle(RepeatingSendHandle::Create()), mConnection(&connection), mData(std::move(data)),
          mIntervalSeconds(intervalSeconds) {}

    void Start() {
        Network::Post([self = Ref(this)] { self->Serve(); });
    }

    void Stop() {
        mIsStopped = true;
        Network::Post([self = Ref(this)] { self->mDeadline.Clear(); });
    }

    const RepeatingSendHandle Handle;
private:
    void Serve() {
        const auto connection = mConnection.Hold();
        if (mIsStopped || !connection || connection->IsDisposed()) return;
        if (connection->IsConnected()) connection->Send(mData);
        mDeadline.Set(mIntervalSeconds, [self = Ref(this)] { self->Serve(); });
    }

    const WeakRef<IConnection> mConnection;
    const std::string mData;
    const double mIntervalSeconds;
    std::atomic<bool> mIsStopped = false;
    NetworkTimer mDeadline;
};

RepeatingSendHandle IConnection::SendRepeating(std::string data, float intervalSeconds) {
    DebugUtils::Assert(!data.empty(), "Repeating data is null or has 0 length");
    DebugUtils::Assert(intervalSeconds > 0, "Interval must be more than 0 seconds");
    if (IsDisposed()) return RepeatingSendHandle::Empty;
    auto& made = mRepeatingSendCalls.emplace_back(
        New<RepeatingSend>(*this, std::move(data), intervalSeconds > 0 ? intervalSeconds : 1));
    made->Start();
    return made->Handle;
}

void IConnection::ClearRepeating(RepeatingSendHandle handle) {
    const auto found = std::ranges::find_if(
        mRepeatingSendCalls, [&](const auto& send) { return send->Handle == handle; });
    if (found == mRepeatingSendCalls.end()) return;
    (*found)->Stop();
    mRepeatingSendCalls.erase(found);
}

void IConnection::ClearAllRepeating() {
    for (const auto& send : std::exchange(mRepeatingSendCalls, {})) send->Stop();
}

// ---- IConnection ----

IConnection::IConnection() : mLogTag("[socket:" + ToText(ConnectionConfig::GetNextConnectionID()) + "]") {}

void IConnection::SetTarget(std::string_view hostName, std::string_view hostIP, int port) {
    mConnectionDetails = fmt::format("[{}][{}][{}]", hostName, hostIP, port);
}

void IConnection::Dispose() {
    if (IsDisposed()) return;
    connectionLog.Info(mLogTag, " Dispose");
    Disposable::Dispose();
    ClearAllRepeating();
    if (!mSkipDisconnectCallback) Disconnected.Raise(*this);
}

void IConnection::SilentDispose() {
    mSkipDisconnectCallback = true;
    Dispose();
}

}  // namespace qd
