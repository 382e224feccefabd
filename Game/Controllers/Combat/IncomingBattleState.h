#pragma once
#include "QDProto/BattleState.h"

namespace qd {

// A message from the server about the battle, while `CombatController` processes it. `Keep` returns a reference to a
// part of the message. The message stays in memory as long as such a reference exists.
struct IncomingBattleState {
    template <class Part> Ref<const Part> Keep(const Part& part) const { return {&part, StrongCount(State.Header())}; }
    const comms::BattleState& operator*() const { return *State; }
    const comms::BattleState* operator->() const { return &*State; }
    Ref<const comms::BattleState> State;
    uint32_t ShowAt = 0;  // the battle's time at which the player sees this state
};

}  // namespace qd
