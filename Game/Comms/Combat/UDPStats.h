#pragma once
#include "QDProto/BattleCommands.h"

namespace qd {

// Counts how many of a battle's datagrams are lost or late. The server gets these numbers, and sends fewer datagrams if
// many are lost. Times are in seconds. One thread at a time.
class UDPStats {
public:
    void Add(int frameNum, double now);  // frames are numbered below 0 while the battle counts down
    // Returns whether a report to the server is due. If so, writes the report to `ping` and begins to count for the
    // next one. No report is due before the first frame.
    bool TakePing(double now, double interval, comms::client::UDPPing& ping);
    static constexpr double LONG_GAP = 1;

private:
    bool mHasStarted = false, mIsCountdown = true;
    int64_t mLastFrame = 0;
    double mLastFrameTime = 0, mLastPingTime = 0, mMaxUpdateDeltaTime = 0;
    uint32_t mPingNum = 0, mSkipped = 0, mOutOfOrder = 0, mFramesProcessed = 0;
};

}  // namespace qd
