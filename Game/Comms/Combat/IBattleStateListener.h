#pragma once
#include "Platform/Base/Object.h"
#include "QDProto/Forward.h"

namespace qd {

// A source of a battle's states: its server, a replay, or a test. Main thread.
class IBattleStateListener {
public:
    virtual ~IBattleStateListener() = default;
    virtual int NumQueuedStates() const = 0;
    virtual int NumStatesInSocketBuffer() const = 0;  // received, but not yet handed over
    // Takes the oldest queued state, or null. Hold it by a `Ref`, not by a `WeakRef`: free ones are reused.
    virtual Ref<comms::BattleState> NextBattleState() = 0;
    // How many milliseconds of battle the queued states cover beyond the given server time.
    virtual uint32_t CalculateQueuedTime(uint32_t currServerTime) const = 0;
    virtual int64_t LastMessageTimestamp() const = 0;  // when the last data arrived, in Unix milliseconds
};

}  // namespace qd
