#pragma once
#include "QDProto/BattleCommands.h"

namespace qd {

// How well a battle's datagrams arrive, for the server, which sends fewer when it hears of losses. Times are seconds of
// the clock. One thread.
class UDPStats {
public:
    void Add(int frameNum, double now);  // the numbers are below 0 while the battle counts down
    // Whether a report is due; it begins the next one's counting. None goes out before the first frame.
    bool TakePing(double now, double interval, comms::client::UDPPing& ping);
    static constexpr double LONG_GAP = 1;

private:
    bool mHasStarted = false, mIsCountdown = true;
    int64_t mLastFrame = 0;
    double mLastFrameTime = 0, mLastPingTime = 0, mMaxUpdateDeltaTime = 0;
    uint32_t mPingNum = 0, mSkipped = 0, mOutOfOrder = 0, mFramesProcessed = 0;
};

}  // namespace qd
