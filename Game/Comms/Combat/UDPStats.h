#pragma once
#include "QDProto/BattleCommands.h"

namespace qd {

// Counts how well a battle's datagrams arrive. The server gets the numbers, and sends fewer datagrams if many are lost.
// Times are seconds of the clock. One thread.
class UDPStats {
public:
    void Add(int frameNum, double now);  // frames are numbered below 0 while the battle counts down
    // True when a report to the server is due. It is written into `ping`, and the next one begins to count. There is
    // none before the first frame.
    bool TakePing(double now, double interval, comms::client::UDPPing& ping);
    static constexpr double LONG_GAP = 1;

private:
    bool mHasStarted = false, mIsCountdown = true;
    int64_t mLastFrame = 0;
    double mLastFrameTime = 0, mLastPingTime = 0, mMaxUpdateDeltaTime = 0;
    uint32_t mPingNum = 0, mSkipped = 0, mOutOfOrder = 0, mFramesProcessed = 0;
};

}  // namespace qd
