#pragma once
#include "Game/Comms/Combat/DatagramAssembler.h"
#include "Game/Comms/Combat/UDPStats.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Net/Network.h"
#include "QDProto/BattleStatePool.h"
#include "QDProto/Framing.h"

namespace qd {

class DatagramSocket;

// A second connection to a battle's server. It brings the server's messages as datagrams, which arrive faster than
// messages on the first connection, but may be lost. It works on the network's thread, so that the server gets reports
// on the losses even while the game is busy.
class UDPConnectionAsync : public Disposable {
public:
    struct Target {
        std::string Address;
        int Port = 0;
        double PingSeconds = 0.5;
        int UserId = 0;
        std::string BattleId = {};
    };
    explicit UDPConnectionAsync(Target target);
    void Dispose() override;

    // Whether each datagram begins with a byte that says if the rest is compressed. The server decides this for the
    // whole battle.
    void SetPacking(Packing packing) { mPacking = packing; }
    // When the last datagram arrived, in Unix milliseconds; 0 before the first one.
    int64_t LastMessageTimestamp() const { return mLastMessageTimestamp; }
    size_t Count() const;
    std::vector<Ref<comms::BattleState>> TakeAll();

private:
    void Begin();
    void LookAtTime();
    void Send(const comms::client::UDPClientMessage& message);
    void OnDatagram(std::string_view datagram);

    // Only the network's thread uses these.
    const Target mTarget;
    Ref<DatagramSocket> mSocket;
    NetworkTimer mDeadline;
    DatagramAssembler mAssembler;
    std::string mMessage;
    BattleStatePool mPool;
    UDPStats mStats;
    uint16_t mSeqNum = 0;
    double mNextConnect = 0;
    bool mHasEnded = false;

    std::atomic<Packing> mPacking = Packing::PLAIN;
    std::atomic<int64_t> mLastMessageTimestamp = 0;
    mutable std::mutex mLock;
    std::vector<Ref<comms::BattleState>> mStates;
};

}  // namespace qd
