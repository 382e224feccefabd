#include "Platform/Base/Clock.h"
#include "Platform/Base/MonotonicDate.h"
#include <algorithm>
#include <atomic>
#include <chrono>
#include <mutex>
#include <vector>

namespace qd {

static const auto START = std::chrono::steady_clock::now();
static std::atomic<bool> sIsManual = false;
static std::atomic<double> sManualSeconds = 0, sSkipped = 0;
static std::atomic<int64_t> sManualDate = 0;

static double SinceStart() { return std::chrono::duration<double>(std::chrono::steady_clock::now() - START).count(); }

double Clock::Seconds() { return sIsManual ? sManualSeconds.load() : SinceStart() + sSkipped; }

static int64_t SystemDate() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
        .count();
}

static int64_t SystemOrManualDate() {
    if (sIsManual) return sManualDate;
    return SystemDate();
}

// ---- A date that never goes back ----

static std::atomic<bool> sIsMonotonic = false;
static std::mutex sLastLock;
static MonotonicDate::Moment sLast;

static thread_local int64_t tPast = 0;

int64_t Clock::UnixMilliseconds() {
    if (tPast) return tPast;
    return sIsMonotonic ? MonotonicDate::Now().Date : SystemOrManualDate();
}

Clock::Past::Past(int64_t unixMilliseconds) : mBefore(std::exchange(tPast, unixMilliseconds)) {}

Clock::Past::~Past() { tPast = mBefore; }

MonotonicDate::MonotonicDate(const Moment& last) {
    const std::lock_guard lock(sLastLock);
    sLast = last;
    sIsMonotonic = true;
}

MonotonicDate::~MonotonicDate() { sIsMonotonic = false; }

MonotonicDate::Moment MonotonicDate::Now() {
    const std::lock_guard lock(sLastLock);
    const int64_t device = SystemOrManualDate();
    return sLast = {device, sIsMonotonic ? After(sLast, device) : device};
}

int64_t MonotonicDate::After(const Moment& last, int64_t device) {
    constexpr int64_t DAY = int64_t{24} * 3'600'000, LONGEST_AWAY = 7 * DAY;
    if (device >= last.Date) return device;
    const int64_t date = last.Date + std::clamp<int64_t>(device - last.Device, 0, LONGEST_AWAY);
    // The device's clock was set back, but dates must never go back. So the result is later than the device's date, but
    // has the same time of day if possible.
    const int64_t sameHour = device + (date - device + DAY / 2) / DAY * DAY;
    return sameHour >= last.Date ? sameHour : date;
}

// ---- For tests ----

struct Reading {
    double Seconds;
    int64_t Date;
};
static std::vector<Reading> sBefore;  // the time when each `Manual` object was created

Clock::Manual::Manual(int64_t unixMilliseconds) {
    sManualSeconds = Seconds();
    sBefore.push_back({sManualSeconds, sManualDate});
    sManualDate = unixMilliseconds;
    sIsManual = true;
}

Clock::Manual::~Manual() {
    const Reading before = sBefore.back();
    sBefore.pop_back();
    if (!sBefore.empty()) {  // an outer `Manual` object still exists; the time that has passed counts for it, too
        sManualDate = before.Date + std::llround((sManualSeconds - before.Seconds) * 1000);
        return;
    }
    // Real time continues from the time that the test has shown last, so that it never goes back.
    sSkipped = sManualSeconds - SinceStart();
    sIsManual = false;
}

void Clock::Manual::Advance(double seconds) {
    sManualSeconds = sManualSeconds + seconds;
    sManualDate += static_cast<int64_t>(seconds * 1000);
}

void Clock::Manual::SetDate(int64_t unixMilliseconds) { sManualDate = unixMilliseconds; }

}  // namespace qd
