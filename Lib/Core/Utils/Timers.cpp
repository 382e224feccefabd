/*
 * Two stopwatches use the same clock, with -1 as the start time of one that isn't running; the
 * averaging one also stores each finished measurement.
 */
#include "Lib/Core/Utils/Timers.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Clock.h"
#include <numeric>

namespace qd {

static int64_t MillisecondsSince(double start) {
    // The cast cuts off the decimals. The tiny addition keeps 5 ms from becoming 4 when the
    // product is 4.9999999999.
    return static_cast<int64_t>((Clock::Seconds() - start) * 1000 + 1e-6);
}

void AveragingTimer::Start() { mStartTime = Clock::Seconds(); }

void AveragingTimer::Stop() {
    static constexpr Logger log = Log::GetLoggerForClass<AveragingTimer>();
    if (!IsRunning()) {
        log.Warn("Averaging Timer was stopped before it was started. Ignoring");
        return;
    }
    mSamples.Add(CurrentRunningTime());
    mStartTime = -1;
}

int64_t AveragingTimer::GetAverage() const {
    const auto count = static_cast<int64_t>(mSamples.Count());
    return count ? std::accumulate(mSamples.begin(), mSamples.end(), int64_t(0)) / count : -1;
}

int64_t AveragingTimer::CurrentRunningTime() const { return MillisecondsSince(mStartTime); }

void SimpleTimer::Start() { mStartTime = Clock::Seconds(); }

int64_t SimpleTimer::GetRunningTime() const {
    // Read once, since another thread could stop the timer between the check and the subtraction.
    const double start = mStartTime;
    return start < 0 ? 0 : MillisecondsSince(start);
}

}  // namespace qd
