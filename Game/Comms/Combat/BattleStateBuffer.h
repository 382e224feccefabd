#pragma once
#include "QDProto/BattleState.h"

namespace qd {

// The server's messages about a battle that have arrived since the last frame, in their right order. Some arrive as
// datagrams, which may be late. If `TakeAll` has already returned newer changes, a late change is dropped, unless it
// contains the battle's end.
class BattleStateBuffer {
public:
    using States = std::vector<Ref<comms::BattleState>>;
    void Add(const Ref<comms::BattleState>& state);
    States TakeAll();
private:
    int mLastFrameNum = -10'000;  // the highest frame number of all changes that `TakeAll` has returned
    States mStates;
};

}  // namespace qd
