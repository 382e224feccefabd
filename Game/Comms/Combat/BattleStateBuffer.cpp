/*
 * Sorts a battle's states as `Add` receives them, so that `TakeAll` only has to hand over the list
 * and remember the highest frame number among its changes. `Add` compares later changes with that
 * number.
 */
#include "Game/Comms/Combat/BattleStateBuffer.h"

namespace qd {

static bool IsDeltaState(const comms::BattleState& state) { return state.frameNum.Specified() && !state.isfullstate; }

void BattleStateBuffer::Add(const Ref<comms::BattleState>& state) {
    // A change with a battle log skips the check of its age and goes to the end of the list.
    const bool isOrdered = IsDeltaState(*state) && !state->battleLog.Specified();
    if (isOrdered && state->frameNum < mLastFrameNum) return;
    auto place = mStates.end();
    // A message that describes the whole battle must be read before all changes that are waiting.
    if (state->isfullstate || isOrdered)
        place = std::ranges::find_if(mStates, [&](const auto& waiting) {
            // Changes with equal numbers stay in order of arrival: with 5 and 8 waiting, 6 goes
            // between them.
            return IsDeltaState(*waiting) && (state->isfullstate || waiting->frameNum > state->frameNum);
        });
    mStates.insert(place, state);
}

BattleStateBuffer::States BattleStateBuffer::TakeAll() {
    for (const auto& state : mStates)
        if (IsDeltaState(*state)) mLastFrameNum = std::max<int>(mLastFrameNum, state->frameNum);
    return std::exchange(mStates, {});
}

}  // namespace qd
