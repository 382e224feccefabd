#include "Lib/Engine/Comms/ConnectionAsync.h"
#include "Lib/Core/Logger.h"
#include "Platform/Net/Stream.h"

namespace qd {

static constexpr Logger socketLog = Log::GetLoggerForClass<ConnectionAsync>();

// What has happened on the network's thread since the last `Update`.
struct ConnectionAsync::Inbox {
    // at this size, reading stops until the next `Update`
    static constexpr size_t MAX_BYTES = 1 << 20;
    std::mutex Lock;
    bool HasOpened = false, HasSent = false, IsFull = false;
    std::string Bytes;
    std::optional<StreamOutcome> End;
};

struct ConnectionAsync::Handler : StreamHandler {
    explicit Handler(std::shared_ptr<Inbox> inbox) : To(std::move(inbox)) {}

    void OnOpen(Stream&) override {
        std::lock_guard lock(To->Lock);
        To->HasOpened = true;
    }

    void OnBytes(Stream& stream, std::string_view bytes) override {
        std::lock_guard lock(To->Lock);
        To->Bytes += bytes;
        if (To->Bytes.size() < Inbox::MAX_BYTES) return;
        To->IsFull = true;
        stream.SetReading(false);
    }

    void OnSent(Stream&, size_t) override {
        std::lock_guard lock(To->Lock);
        To->HasSent = true;
    }

    void OnEnd(Stream&, const StreamOutcome& end) override {
        std::lock_guard lock(To->Lock);
        To->End = end;
    }

    const std::shared_ptr<Inbox> To;
};

void ConnectionAsync::Connect(std::string_view hostName, std::string_view hostIP, int port, int connectTimeoutMillis) {
    socketLog.Info(
        SocketIdentifier(), " Connect: {", hostName, " - ", hostIP, ":", port, "} timeout - ", connectTimeoutMillis);
    DebugUtils::Assert(!mStream, "A connection is for one attempt");
    SetTarget(hostName, hostIP, port);
    mInbox = std::make_shared<Inbox>();
    mStream = Stream::Connect({.Host = std::string(hostName),
                                  .Address = std::string(hostIP),
                                  .Port = port,
                                  .IsEncrypted = mIsEncrypted,
                                  .TimeoutSeconds = connectTimeoutMillis / 1000.0},
        std::make_unique<Handler>(mInbox));
}

int ConnectionAsync::Send(std::string_view bytes) {
    if (!mIsOpen) return -1;
    mStream->Send(bytes);
    return static_cast<int>(bytes.size());
}

void ConnectionAsync::Update() {
    if (IsDisposed() || !mInbox) return;
    bool hasOpened, hasSent;
    std::optional<StreamOutcome> end;
    mReceived.clear();
    {
        std::lock_guard lock(mInbox->Lock);
        hasOpened = std::exchange(mInbox->HasOpened, false);
        hasSent = std::exchange(mInbox->HasSent, false);
        // The data is passed on in the next `Update`, so that handlers of `Connected` can subscribe to `DataReceived`.
        if (!hasOpened) mReceived.swap(mInbox->Bytes);
        if (!hasOpened && mReceived.empty()) end = std::exchange(mInbox->End, std::nullopt);
        if (std::exchange(mInbox->IsFull, false)) mStream->SetReading(true);
    }
    if (hasOpened) {
        mIsOpen = true;
        Connected.Raise(*this);
    }
    // raised before `DataReceived`, since the data may answer what was sent
    if (hasSent && !IsDisposed()) DataSent.Raise(*this);
    if (!mReceived.empty() && !IsDisposed()) DataReceived.Raise(*this, mReceived);
    if (!end || IsDisposed()) return;

    using Reason = StreamOutcome::Reason;
    socketLog.Info(SocketIdentifier(), mIsOpen ? " lost: " : " Connect Failed: ", end->Problem);
    if (end->Why == Reason::CERTIFICATE) socketLog.Remote("ConnectionAsyncEncrypted::Certificate Error", end->Problem);
    if (!mIsOpen) {
        mHasTimedOut = end->Why == Reason::TIMED_OUT;
        ConnectFailed.Raise(*this);
    } else if (end->Why == Reason::TOO_MUCH) {
        SilentDispose();
        Errored.Raise(*this, end->Problem);
    } else {
        mClosedRemotely = true;
        Dispose();
    }
}

void ConnectionAsync::Dispose() {
    if (IsDisposed()) return;
    mIsOpen = false;
    if (mStream) mStream->Close();
    IConnection::Dispose();
}

}  // namespace qd
