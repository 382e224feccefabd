#pragma once
#include "QDProto/BattleState.h"

namespace qd {

// Reuses the memory of `comms::BattleState` messages to which no `Ref` exists any more. One thread takes and fills
// messages; any thread can read and release them. Don't keep a `WeakRef` to a message, since it would later refer to
// another one.
class BattleStatePool {
public:
    Ref<comms::BattleState> Take() {
        // tries the oldest messages, which are usually released first
        for (int tries = 0; tries < 8 && !mStates.empty(); ++tries) {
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
