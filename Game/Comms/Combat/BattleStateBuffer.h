#pragma once
#include "QDProto/BattleState.h"

namespace qd {

// Collects the server's messages about a battle until the next frame, and puts them in the right order. Some arrive as
// datagrams, which may be late. A late message is dropped, unless it contains the battle's end.
class BattleStateBuffer {
public:
    using States = std::vector<Ref<comms::BattleState>>;
    void Add(const Ref<comms::BattleState>& state);
    States TakeAll();
private:
    int mLastFrameNum = -10'000;  // the frame number of the newest change that `TakeAll` has returned
    States mStates;
};

}  // namespace qd
