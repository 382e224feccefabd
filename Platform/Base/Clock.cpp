#include "Platform/Base/Clock.h"
#include <atomic>
#include <chrono>

namespace qd {

static const auto START = std::chrono::steady_clock::now();
static std::atomic<bool> sIsManual = false;
static std::atomic<double> sManualSeconds = 0;
static std::atomic<int64_t> sManualDate = 0;

double Clock::Seconds() {
    if (sIsManual) return sManualSeconds;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - START).count();
}

int64_t Clock::UnixMilliseconds() {
    if (sIsManual) return sManualDate;
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
        .count();
}

Clock::Manual::Manual(int64_t unixMilliseconds) {
    sManualSeconds = Seconds();
    sManualDate = unixMilliseconds;
    sIsManual = true;
}

Clock::Manual::~Manual() { sIsManual = false; }

void Clock::Manual::Advance(double seconds) {
    sManualSeconds = sManualSeconds + seconds;
    sManualDate += static_cast<int64_t>(seconds * 1000);
}

void Clock::Manual::SetDate(int64_t unixMilliseconds) { sManualDate = unixMilliseconds; }

}  // namespace qd
