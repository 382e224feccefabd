#pragma once
#include "QDProto/Forward.h"
#include <cstdint>

namespace qd {

// The two times of a battle, in milliseconds: the server's, up to which states have come, and the client's, which the
// player sees, some 0.2 to 0.4 seconds earlier. The client's time runs a little slower or faster, so that it reaches
// the next state when that should come.
class BattleClock {
public:
    static constexpr uint32_t LAG = 200, SERVER_FRAME = 200;

    uint32_t ServerTime() const { return mServerTime; }  // 0: not known yet
    uint32_t ClientTime() const { return mClientTime; }
    uint32_t RealTime() const { return mRealTime; }         // the length of all frames since the server's time is known
    uint32_t DueTime() const { return mServerTime + LAG; }  // when the newest state is to be seen

    // The whole milliseconds of a frame. The fraction that is left counts for the next one.
    uint32_t Count(float seconds);
    // Takes in a state's time, and returns how far the server's time has gone on.
    uint32_t TakeIn(const comms::BattleState& state, bool hasBegun);
    void ExpectNextState(uint32_t milliseconds) { mLeftOfFrame = static_cast<int>(milliseconds); }
    // Moves the client's time on, and returns by how much. `AT_ONCE` is for the time after a stall, when there is no
    // time to be smooth.
    enum class Pace { SMOOTH, AT_ONCE };
    uint32_t Advance(uint32_t frame, Pace pace);
private:
    float Speed() const;
    uint32_t mServerTime = 0, mClientTime = 0, mRealTime = 0;
    int mLeftOfFrame = 0;  // until the next state should come
    float mCountRest = 0, mStepRest = 0;
};

}  // namespace qd
