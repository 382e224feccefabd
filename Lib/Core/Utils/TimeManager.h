#pragma once
#include <algorithm>

namespace qd {

// The frame's clock. Whoever does something now and then looks at a "passed" flag each frame. Main thread.
class TimeManager {
public:
    static void Update();                                     // once a frame, before those who read it
    static float GetDt() { return static_cast<float>(mDt); }  // seconds since the last update
    // The same for timeouts, at most 1: no answer could come while the device slept.
    static float GetDtAwake() { return std::min(GetDt(), 1.f); }
    static float GetDtScaled() { return static_cast<float>(mDt * TimeScale); }
    static double GetTimeSeconds() { return mTimeSeconds; }          // the sum of all frames
    static double GetGameTimeSeconds() { return mGameTimeSeconds; }  // the same with `TimeScale`
    static float Fps() { return mFps; }                              // renewed five times a second
    static float AverageFrameDurationMS() { return 1000 / mFps; }
    static double GetRealTimeSinceStartup();  // now, not at the last update

    inline static float TimeScale = 1;  // a paused replay sets it to 0, a hurried one above 1

    // True in the one frame in which that time has passed; a long frame sets each of them once.
    inline static bool TimeFifthSecondPassed = false;
    inline static bool TimeHalfSecondPassed = false;
    inline static bool TimeOneSecondPassed = false;
    inline static bool TimeTenSecondPassed = false;
private:
    inline static double mLastRealTime = 0;
    inline static double mDt = 0;
    inline static double mTimeSeconds = 0;
    inline static double mGameTimeSeconds = 0;
    inline static float mFps = 0;
};

}  // namespace qd
