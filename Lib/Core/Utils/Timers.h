#pragma once
#include "Lib/Core/Utils/CircularBuffer.h"
#include <atomic>
#include <cstdint>

namespace qd {

// The average of the last ten measurements, in milliseconds.
class AveragingTimer {
public:
    void Start();  // a second call restarts the measurement
    void Stop();
    int64_t GetAverage() const;  // -1 before the first measurement has ended
    int64_t GetMostRecentSample() const { return mSamples.Count() ? mSamples[0] : -1; }
    bool IsRunning() const { return mStartTime >= 0; }
    int64_t CurrentRunningTime() const;  // since `Start`
private:
    CircularBuffer<int64_t> mSamples{10};
    double mStartTime = -1;
};

// A stopwatch. One thread may start and stop it while another thread reads it.
class SimpleTimer {
public:
    void Start();
    void Stop() { mStartTime = -1; }
    int64_t GetRunningTime() const;  // in milliseconds; 0 if it doesn't run
    bool IsRunning() const { return mStartTime >= 0; }
private:
    std::atomic<double> mStartTime = -1;
};

}  // namespace qd
