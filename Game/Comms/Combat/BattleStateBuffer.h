#pragma once
#include "QDProto/BattleState.h"

namespace qd {

// The battle's states that have arrived since the last frame, by the stream and as datagrams, sorted by the battle's
// time. A change that is older than one taken earlier is dropped, unless it contains the battle's end.
class BattleStateBuffer {
public:
    using States = std::vector<Ref<comms::BattleState>>;
    void Add(const Ref<comms::BattleState>& state);
    States TakeAll();
private:
    int mLastFrameNum = -10'000;  // the frame number of the newest change that was taken
    States mStates;
};

}  // namespace qd
