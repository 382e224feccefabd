#pragma once
#include "QDProto/Forward.h"
#include <cstdint>

namespace qd {

// The two clocks of a battle, in milliseconds. The server's time is that of the newest state. The client's time is what
// the player sees, some 0.2 to 0.4 seconds earlier. It runs a little slower or faster than real time, so that it
// reaches the next state's time just when that state should arrive.
class BattleClock {
public:
    static constexpr uint32_t LAG = 200, SERVER_FRAME = 200;

    uint32_t ServerTime() const { return mServerTime; }  // 0: not known yet
    uint32_t ClientTime() const { return mClientTime; }
    uint32_t RealTime() const { return mRealTime; }  // the length of all frames since the server's time is known
    // the client's time at which the player is to see the newest state
    uint32_t DueTime() const { return mServerTime + LAG; }

    // Returns the whole milliseconds of a frame. The remaining fraction is added to the next frame.
    uint32_t Count(float seconds);
    // Sets the server's time to that of a state, and returns by how much it has advanced.
    uint32_t UpdateFrom(const comms::BattleState& state, bool hasBegun);
    void ExpectNextState(uint32_t milliseconds) { mLeftOfFrame = static_cast<int>(milliseconds); }
    // Advances the client's time, and returns by how much. `AT_ONCE` catches up in a single step, after the game or the
    // connection has stalled.
    enum class Pace { SMOOTH, AT_ONCE };
    uint32_t Advance(uint32_t frame, Pace pace);
private:
    float Speed() const;
    uint32_t mServerTime = 0, mClientTime = 0, mRealTime = 0;
    int mLeftOfFrame = 0;  // milliseconds until the next state should arrive
    float mCountRest = 0, mStepRest = 0;
};

}  // namespace qd
