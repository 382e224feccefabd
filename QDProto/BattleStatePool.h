#pragma once
#include "QDProto/BattleState.h"

namespace qd {

// Battle states that are used again once nobody holds them: ships look back at some, and a replay keeps them all. One
// thread takes and fills them, any may read and drop them. Don't keep a `WeakRef` to one: it would find a later state.
class BattleStatePool {
public:
    Ref<comms::BattleState> Take() {                                   // returns an empty state
        for (int tries = 0; tries < 8 && !mStates.empty(); ++tries) {  // the oldest states are the first to be free
            mNext = (mNext + 1) % mStates.size();
            if (mStates[mNext].Header()->IsHeldOnce()) return Share(*mStates[mNext]);
        }
        return Share(*mStates.emplace_back(New<PooledState>()));
    }
private:
    struct PooledState : ZelObject {
        comms::BattleState State;
    };
    static Ref<comms::BattleState> Share(PooledState& pooled) {
        pooled.State.Clear();
        return {&pooled.State, StrongCount(pooled.GetObjectHeader())};
    }
    std::vector<Ref<PooledState>> mStates;
    size_t mNext = 0;
};

}  // namespace qd
