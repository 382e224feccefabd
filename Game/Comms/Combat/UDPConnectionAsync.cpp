/*
 * Runs a datagram connection on the network's thread and hands decoded battle states to other
 * threads through `mStates`, which `mLock` guards. The constructor posts `Begin`, which opens the
 * socket and starts `LookAtTime`. That function sets itself again every 0.1 seconds and sends a
 * loss report or a request to connect when one is due. `OnDatagram` assembles, decodes and counts
 * what arrives, then queues it for `TakeAll`.
 */
#include "Game/Comms/Combat/UDPConnectionAsync.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Platform/Net/Datagrams.h"
#include "QDProto/Codec.h"

namespace qd {

static constexpr Logger udpLog = Log::GetLoggerForClass<UDPConnectionAsync>();
static constexpr double TICK_SECONDS = 0.1;

UDPConnectionAsync::UDPConnectionAsync(Target target) : mTarget(std::move(target)) {
    Network::Post([self = Ref(this)] { self->Begin(); });
}

void UDPConnectionAsync::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    // The socket and the timer are used on the network's thread, so they are ended there. The
    // `Ref` keeps this object alive until then, and `mHasEnded` stops any tick or datagram that
    // still comes.
    Network::Post([self = Ref(this)] {
        self->mHasEnded = true;
        self->mDeadline.Clear();
        if (self->mSocket) self->mSocket->Close();
    });
}

size_t UDPConnectionAsync::Count() const {
    std::lock_guard lock(mLock);
    return mStates.size();
}

std::vector<Ref<comms::BattleState>> UDPConnectionAsync::TakeAll() {
    std::lock_guard lock(mLock);
    return std::exchange(mStates, {});
}

// ---- On the network's thread ----

void UDPConnectionAsync::Begin() {
    mSocket = DatagramSocket::Connect(
        mTarget.Address, mTarget.Port, [self = Ref(this)](std::string_view datagram) { self->OnDatagram(datagram); });
    if (!mSocket) return udpLog.Error("No datagrams can go to ", mTarget.Address, ":", mTarget.Port);
    LookAtTime();
}

void UDPConnectionAsync::LookAtTime() {
    if (mHasEnded) return;
    const double now = Clock::Seconds();
    comms::client::UDPClientMessage message;
    if (mStats.TakePing(now, mTarget.PingSeconds, message.ping.Make())) Send(message);
    // sent again until an answer comes, because datagrams may be lost
    else if (mLastMessageTimestamp == 0 && now >= mNextConnect) {
        mNextConnect = now + mTarget.PingSeconds;
        // The call of `Make` above has put a ping into the message, although no report is due.
        message.Clear();
        message.connect.Make().userId = mTarget.UserId;
        message.connect.Make().battleId = mTarget.BattleId;
        Send(message);
    }
    mDeadline.Set(TICK_SECONDS, [this] { LookAtTime(); });
}

void UDPConnectionAsync::Send(const comms::client::UDPClientMessage& message) {
    std::string datagram, problem;
    UDPHeader{.seqNum = ++mSeqNum}.AppendTo(datagram);
    if (Encode(message, datagram, &problem)) mSocket->Send(std::move(datagram));
    else udpLog.Error("Can't write a message: ", problem);
}

void UDPConnectionAsync::OnDatagram(std::string_view datagram) {
    if (mHasEnded || !mAssembler.Add(datagram, mMessage)) return;
    const Ref<comms::BattleState> state = mPool.Take();
    // An unreadable message doesn't set `mLastMessageTimestamp`, so the requests to connect go on
    // if no state has been read yet.
    if (std::string problem; !DecodeMessage(mMessage, mPacking, BATTLE_LIMITS, *state, &problem))
        return udpLog.Warn("A datagram's battle state can't be read: ", problem);
    mLastMessageTimestamp = OSTime::GetUTCTimeMilli();
    if (state->frameNum.Specified()) mStats.Add(state->frameNum, Clock::Seconds());
    // The lock covers only the push, so `TakeAll` never waits for the decoding.
    std::lock_guard lock(mLock);
    mStates.push_back(state);
}

}  // namespace qd
