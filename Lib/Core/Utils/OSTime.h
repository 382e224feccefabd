// The date, from any thread.
#pragma once
#include "Platform/Base/Clock.h"
#include <ctime>
#include <string>

namespace qd::OSTime {

inline int64_t GetUTCTimeMilli() { return Clock::UnixMilliseconds(); }
inline int64_t GetUTCTime() { return GetUTCTimeMilli() / 1000; }  // Unix seconds

// In the device's time zone.
std::tm UnixTimeStampToDateTime(double unixTimeStamp);
std::tm CurrentLocalTime();

std::string LocalTimeInHoursAndMinutes(const std::tm& dateTime);      // "07:09"
std::string LocalTimeInDateAndHoursMinutes(const std::tm& dateTime);  // "2024/03/05  07:09"

}  // namespace qd::OSTime
