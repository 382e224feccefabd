#include "Game/Comms/Combat/UDPStats.h"
#include "Lib/Core/Logger.h"

namespace qd {

static constexpr Logger datagramLog = Log::GetLoggerForClass<UDPStats>();

void UDPStats::Add(int frameNum, double now) {
    const int64_t frame = std::abs(int64_t{frameNum});
    // the first report is due after one interval
    if (!std::exchange(mHasStarted, true)) mLastPingTime = mLastFrameTime = now;
    // A gap in the frame numbers counts as a loss. This rule has two exceptions: the countdown, whose numbers run
    // backwards, and the number 0, with which the battle begins again.
    const bool isCounted = !mIsCountdown && frameNum != 0;
    mIsCountdown = mIsCountdown && frameNum < 0;
    if (isCounted) {
        if (frameNum < 0 || frame < mLastFrame) {  // a late frame, perhaps one of the countdown
            ++mOutOfOrder;
            return;
        }
        mSkipped += static_cast<uint32_t>(std::max<int64_t>(0, frame - mLastFrame - 1));
    }
    const double gap = now - mLastFrameTime;
    if (gap > LONG_GAP)
        datagramLog.Warn("OnUDPDataReceived: update dt ", static_cast<int>(gap * 1000), " frame ", frame);
    mMaxUpdateDeltaTime = std::max(mMaxUpdateDeltaTime, gap);
    mLastFrameTime = now;
    mLastFrame = frame;
    ++mFramesProcessed;
}

bool UDPStats::TakePing(double now, double interval, comms::client::UDPPing& ping) {
    if (!mHasStarted || now < mLastPingTime + interval) return false;
    mLastPingTime = now;
    if (mFramesProcessed == 0) mMaxUpdateDeltaTime = std::max(mMaxUpdateDeltaTime, now - mLastFrameTime);
    ping.pingNum = ++mPingNum;
    ping.lastFrameNum = static_cast<int>(mLastFrame);
    ping.skipped = std::exchange(mSkipped, 0);
    ping.outOfOrder = std::exchange(mOutOfOrder, 0);
    ping.maxUpdateDeltaTime = static_cast<uint32_t>(std::lround(mMaxUpdateDeltaTime * 1000));
    // If no frame has arrived since the last report, the current gap isn't over yet, so the longest gap isn't reset.
    if (std::exchange(mFramesProcessed, 0) != 0) mMaxUpdateDeltaTime = 0;
    return true;
}

}  // namespace qd
