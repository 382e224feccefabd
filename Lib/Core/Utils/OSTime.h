// Functions for the current date and time. Any thread may call them.
#pragma once
#include "Platform/Base/Clock.h"
#include <algorithm>
#include <cstdint>
#include <ctime>
#include <string>

namespace qd::OSTime {

inline int64_t GetUTCTimeMilli() { return Clock::UnixMilliseconds(); }
inline int64_t GetUTCTime() { return GetUTCTimeMilli() / 1000; }  // in seconds since 1970
// Limits a server's date, in seconds or milliseconds since 1970, so that no calculation with it can overflow.
inline int64_t Limited(int64_t date) { return std::clamp<int64_t>(date, 0, INT64_MAX / 10'000); }
inline int SecondsSince(int64_t milliseconds) {  // 0 if the time is in the future
    return static_cast<int>(std::clamp<int64_t>((GetUTCTimeMilli() - Limited(milliseconds)) / 1000, 0, INT32_MAX));
}
inline int SecondsSinceIfKnown(int64_t milliseconds) { return milliseconds > 0 ? SecondsSince(milliseconds) : -1; }

// These return the time in the device's time zone.
std::tm UnixTimeStampToDateTime(double unixTimeStamp);
std::tm CurrentLocalTime();

std::string LocalTimeInHoursAndMinutes(const std::tm& dateTime);      // such as "07:09"
std::string LocalTimeInDateAndHoursMinutes(const std::tm& dateTime);  // such as "2024/03/05  07:09"

}  // namespace qd::OSTime
