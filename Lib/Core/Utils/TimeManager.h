#pragma once
#include <algorithm>

namespace qd {

// The clock of the game, which moves once per frame. For work that is repeated at intervals, check a variable
// `Time…Passed` in each frame. Main thread.
class TimeManager {
public:
    static void Update();  // call this once a frame, before anything else reads the time
    static float GetDt() { return static_cast<float>(mDt); }  // seconds between the last two frames
    // For time limits of servers' answers. It returns 1 at most, since no answer can arrive while the device is asleep.
    static float GetDtAwake() { return std::min(GetDt(), 1.f); }
    static float GetDtScaled() { return static_cast<float>(mDt * TimeScale); }
    // seconds since the start, up to the beginning of this frame
    static double GetTimeSeconds() { return mTimeSeconds; }
    // like `GetTimeSeconds`, but stops while a replay is paused, and runs faster in a fast replay
    static double GetGameTimeSeconds() { return mGameTimeSeconds; }
    static float Fps() { return mFps; }  // changes five times a second
    static float AverageFrameDurationMS() { return 1000 / mFps; }
    static double GetRealTimeSinceStartup();  // seconds since the start, up to this moment

    inline static float TimeScale = 1;  // the speed of a replay: 0 while it is paused, above 1 while it is fast

    // Each of these is true for one frame whenever its interval has passed.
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
