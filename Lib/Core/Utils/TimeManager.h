#pragma once
#include <algorithm>

namespace qd {

// The frame's clock. Code that does something at intervals checks one of the "Passed" flags each frame. Main thread.
class TimeManager {
public:
    static void Update();                                     // once a frame, before any other code reads the time
    static float GetDt() { return static_cast<float>(mDt); }  // seconds since the last update
    // The same for timeouts, but 1 at most: while the device slept, no answer could arrive.
    static float GetDtAwake() { return std::min(GetDt(), 1.f); }
    static float GetDtScaled() { return static_cast<float>(mDt * TimeScale); }
    static double GetTimeSeconds() { return mTimeSeconds; }          // the sum of all frames
    static double GetGameTimeSeconds() { return mGameTimeSeconds; }  // the same with `TimeScale`
    static float Fps() { return mFps; }                              // renewed five times a second
    static float AverageFrameDurationMS() { return 1000 / mFps; }
    static double GetRealTimeSinceStartup();  // now, not at the last update

    inline static float TimeScale = 1;  // 0 while a replay is paused, above 1 while it is played fast

    // Each of these is true in one frame whenever its interval has passed. A frame that was longer than several
    // intervals counts once.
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
