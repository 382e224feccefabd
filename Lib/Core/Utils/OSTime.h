// The date, from any thread.
#pragma once
#include "Platform/Base/Clock.h"
#include <algorithm>
#include <cstdint>
#include <ctime>
#include <string>

namespace qd::OSTime {

inline int64_t GetUTCTimeMilli() { return Clock::UnixMilliseconds(); }
inline int64_t GetUTCTime() { return GetUTCTimeMilli() / 1000; }  // Unix seconds
inline int SecondsSince(int64_t milliseconds) {                   // 0 for a time in the future
    return static_cast<int>(std::clamp<int64_t>((GetUTCTimeMilli() - milliseconds) / 1000, 0, INT32_MAX));
}
inline int SecondsSinceIfKnown(int64_t milliseconds) { return milliseconds > 0 ? SecondsSince(milliseconds) : -1; }

// In the device's time zone.
std::tm UnixTimeStampToDateTime(double unixTimeStamp);
std::tm CurrentLocalTime();

std::string LocalTimeInHoursAndMinutes(const std::tm& dateTime);      // "07:09"
std::string LocalTimeInDateAndHoursMinutes(const std::tm& dateTime);  // "2024/03/05  07:09"

}  // namespace qd::OSTime
