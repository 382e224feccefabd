#pragma once
#include "QDProto/BattleState.h"

namespace qd {

// The battle's states that have arrived since the last frame, in their right order. Some arrive as datagrams, so a
// change may come after a newer one was taken. Such a change is dropped, unless it contains the battle's end.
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
