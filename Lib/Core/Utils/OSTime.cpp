/*
 * Converts Unix times to the device's local time and formats them as text.
 */
#include "Lib/Core/Utils/OSTime.h"
#include <cmath>
#include <fmt/format.h>

namespace qd {

std::tm OSTime::UnixTimeStampToDateTime(double unixTimeStamp) {
    // Rounds down, as a plain cast would move times before 1970 towards zero: -0.5 belongs to
    // second -1.
    const auto seconds = static_cast<time_t>(std::floor(unixTimeStamp));
    std::tm local{};
    localtime_r(&seconds, &local);
    return local;
}

std::tm OSTime::CurrentLocalTime() { return UnixTimeStampToDateTime(static_cast<double>(GetUTCTime())); }

std::string OSTime::LocalTimeInHoursAndMinutes(const std::tm& dateTime) {
    return fmt::format("{:02}:{:02}", dateTime.tm_hour, dateTime.tm_min);
}

std::string OSTime::LocalTimeInDateAndHoursMinutes(const std::tm& dateTime) {
    // `tm` counts years from 1900 and months from 0.
    return fmt::format("{:04}/{:02}/{:02}  {}", dateTime.tm_year + 1900, dateTime.tm_mon + 1, dateTime.tm_mday,
        LocalTimeInHoursAndMinutes(dateTime));
}

}  // namespace qd
