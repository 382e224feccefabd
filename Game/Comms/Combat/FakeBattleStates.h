/*
 * Keeps battle states in a queue that the caller fills at the back and the reader empties from the
 * front. `Add` takes a state from the pool and `Put` accepts one from the caller; both renew the
 * time of the last message.
 */
#pragma once
#include "Game/Comms/Combat/IBattleStateListener.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Platform/Base/Disposable.h"
#include "QDProto/BattleStatePool.h"
#include <deque>

namespace qd {

// Replaces a battle's server in tests and scenes. The caller fills in the messages about the battle.
class FakeBattleStates : public Disposable, public IBattleStateListener {
public:
    // The returned state is already in the queue, so fill it in before `NextBattleState` hands it
    // out.
    Ref<comms::BattleState> Add() { return Put(mPool.Take()), mStates.back(); }
    void Put(Ref<comms::BattleState> state) {
        mStates.push_back(std::move(state));
        mLastMessage = OSTime::GetUTCTimeMilli();
    }
    int NumQueuedStates() const override { return static_cast<int>(mStates.size()); }
    int NumStatesInSocketBuffer() const override { return 0; }
    Ref<comms::BattleState> NextBattleState() override {
        if (mStates.empty()) return nullptr;
        const Ref<comms::BattleState> state = mStates.front();
        mStates.pop_front();
        return state;
    }
    uint32_t CalculateQueuedTime(uint32_t now) const override {
        // Starting at `now` keeps the unsigned difference from wrapping: with `now` at 1000 and
        // states at 900 and 1200 the result is 200, and with an empty queue it is 0.
        uint32_t newest = now;
        for (const auto& state : mStates) newest = std::max<uint32_t>(newest, state->serverTime);
        return newest - now;
    }
    int64_t LastMessageTimestamp() const override { return mLastMessage; }
private:
    BattleStatePool mPool;
    std::deque<Ref<comms::BattleState>> mStates;
    int64_t mLastMessage = OSTime::GetUTCTimeMilli();
};

}  // namespace qd
