#pragma once
#include "Platform/Base/Object.h"
#include "QDProto/Forward.h"

namespace qd {

// Delivers the messages that describe a battle, which are called its states. They come from the battle's server, from a
// replay or from a test. Main thread.
class IBattleStateListener {
public:
    virtual ~IBattleStateListener() = default;
    virtual int NumQueuedStates() const = 0;
    // Counts the messages that have arrived at this device, but aren't queued yet.
    virtual int NumStatesInSocketBuffer() const = 0;
    // Returns the oldest state and removes it from the queue; null: the queue is empty. Keep a `Ref` to the state while
    // it is needed, since a state without any `Ref` is reused for a new message.
    virtual Ref<comms::BattleState> NextBattleState() = 0;
    // How many milliseconds of battle the queued states cover beyond the given server time.
    virtual uint32_t CalculateQueuedTime(uint32_t currServerTime) const = 0;
    virtual int64_t LastMessageTimestamp() const = 0;  // when the last data arrived, in Unix milliseconds
};

}  // namespace qd
