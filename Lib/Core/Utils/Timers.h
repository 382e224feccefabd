#pragma once
#include "Lib/Core/Utils/CircularBuffer.h"
#include <atomic>
#include <cstdint>

namespace qd {

// The mean of the last ten durations, in milliseconds.
class AveragingTimer {
public:
    void Start();  // a second call starts anew
    void Stop();
    int64_t GetAverage() const;  // -1 before the first measurement
    int64_t GetMostRecentSample() const { return mSamples.Count() ? mSamples[0] : -1; }
    bool IsRunning() const { return mStartTime >= 0; }
    int64_t CurrentRunningTime() const;  // the time of the present measurement so far
private:
    CircularBuffer<int64_t> mSamples{10};
    double mStartTime = -1;
};

// A stopwatch that one thread may start and stop while another reads it.
class SimpleTimer {
public:
    void Start();
    void Stop() { mStartTime = -1; }
    int64_t GetRunningTime() const;  // milliseconds; 0 once stopped
    bool IsRunning() const { return mStartTime >= 0; }
private:
    std::atomic<double> mStartTime = -1;
};

}  // namespace qd
