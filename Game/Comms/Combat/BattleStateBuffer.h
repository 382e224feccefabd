#pragma once
#include "QDProto/BattleState.h"

namespace qd {

// The states that came since the last frame, over the stream and as datagrams, in the order in which the battle
// happened. A change that is older than what was taken before is dropped, unless it holds the battle's end.
class BattleStateBuffer {
public:
    using States = std::vector<Ref<comms::BattleState>>;
    void Add(const Ref<comms::BattleState>& state);
    States TakeAll();
private:
    int mLastFrameNum = -10'000;  // the newest change that was taken
    States mStates;
};

}  // namespace qd
