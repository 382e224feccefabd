#pragma once
#include "QDProto/Forward.h"
#include <cstdint>

namespace qd {

// The two clocks of a battle, both in milliseconds. The server's time is the time of the newest `BattleState` message.
// The client's time is the moment that the player sees, 0.2 to 0.4 seconds earlier. It runs slightly slower or faster
// than real time, so that it reaches the time of the next message just when that message should arrive.
class BattleClock {
public:
    static constexpr uint32_t LAG = 200, SERVER_FRAME = 200;

    uint32_t ServerTime() const { return mServerTime; }  // 0: no message has arrived yet
    uint32_t ClientTime() const { return mClientTime; }
    uint32_t RealTime() const { return mRealTime; }  // the total length of all frames since the first message
    // the client's time at which the player sees the newest message
    uint32_t DueTime() const { return mServerTime + LAG; }

    // Returns the whole milliseconds of a frame. The remaining fraction is added to the next frame.
    uint32_t Count(float seconds);
    // Sets the server's time to the time of a message. Returns by how much it has advanced.
    uint32_t UpdateFrom(const comms::BattleState& state, bool hasBegun);
    void ExpectNextState(uint32_t milliseconds) { mLeftOfFrame = static_cast<int>(milliseconds); }
    // Advances the client's time, and returns by how much. `AT_ONCE` skips the missed time in one step, after the game
    // or the connection has stalled.
    enum class Pace { SMOOTH, AT_ONCE };
    uint32_t Advance(uint32_t frame, Pace pace);
private:
    float Speed() const;
    uint32_t mServerTime = 0, mClientTime = 0, mRealTime = 0;
    int mLeftOfFrame = 0;  // milliseconds until the next message should arrive
    float mCountRest = 0, mStepRest = 0;
};

}  // namespace qd
