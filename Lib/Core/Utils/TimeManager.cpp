/*
 * Measures the time since the previous call and adds it to the clocks; the interval flags and the
 * frame rate follow from the same step. The first step counts from the zero of Clock.
 */
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Platform/Base/Clock.h"

namespace qd {

double TimeManager::GetRealTimeSinceStartup() { return Clock::Seconds(); }

void TimeManager::Update() {
    const double now = Clock::Seconds();
    mDt = now - mLastRealTime;
    mLastRealTime = now;
    static const auto sFrameSample = PerformanceManager::Inst().CreatePerformanceSample("Frame");
    sFrameSample->Add(static_cast<float>(mDt * 1000));
    mTimeSeconds += mDt;
    mGameTimeSeconds += mDt * TimeScale;

    static struct {
        bool& Passed;
        double Seconds;
        double Sum = 0;
    } sIntervals[] = {
        {TimeFifthSecondPassed, 0.2}, {TimeHalfSecondPassed, 0.5}, {TimeOneSecondPassed, 1}, {TimeTenSecondPassed, 10}};

    for (auto& interval : sIntervals) {
        interval.Sum += mDt;
        // The excess over the interval is dropped, so with frames of 0.15 seconds the flag for 0.2
        // seconds comes every 0.3 seconds.
        interval.Passed = interval.Sum > interval.Seconds;
        if (interval.Passed) interval.Sum = 0;
    }

    static double sSecondsSinceFps = 0;
    static int sFramesSinceFps = 0;
    sSecondsSinceFps += mDt;
    ++sFramesSinceFps;
    if (TimeFifthSecondPassed) {
        // The flag is set only after more than 0.2 seconds, so the divisor can't be 0.
        mFps = static_cast<float>(sFramesSinceFps / sSecondsSinceFps);
        sSecondsSinceFps = sFramesSinceFps = 0;
    }
}

}  // namespace qd
