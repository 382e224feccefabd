#include "LocalServer/Social/Calendar.h"
#include "Platform/Base/Json.h"
#include <algorithm>
#include <cmath>
#include <ctime>

namespace qd::server {

void Calendar::Load(const Json& calendar) {
    mRows.clear();
    mDays = calendar.at("days");
    for (const auto& [event, row] : calendar.items())
        if (row.is_object() && row.contains("days"))
            mRows.push_back({event, row["days"], row.at("hour"), row.at("hours"), row.value("prizesHours", 0.0)});
}

// How many milliseconds the local time is ahead of UTC at that date. In summer it is an hour more.
static int64_t UtcOffsetAt(int64_t date) {
    const std::time_t seconds = date / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    return int64_t{1000} * local.tm_gmtoff;
}

static int64_t ToLocalTime(int64_t date) { return date + UtcOffsetAt(date); }
static int64_t FromLocalTime(int64_t onWall) { return onWall - UtcOffsetAt(onWall - UtcOffsetAt(onWall)); }

int64_t Calendar::MidnightBefore(int64_t date) { return FromLocalTime(ToLocalTime(date) / DAY * DAY); }

void Calendar::SetBegin(int64_t date) {
    mBegin = date;
    mBeginOnWall = ToLocalTime(date);
}

static int64_t SinceBegin(int day, double hour) {
    return (day - 1) * Calendar::DAY + static_cast<int64_t>(hour * static_cast<double>(Calendar::HOUR));
}

void Calendar::SetDay(int day, double hour, int64_t now) {
    SetBegin(FromLocalTime(ToLocalTime(now) - SinceBegin(day, hour)));
}

int64_t Calendar::Date(int day, double hour) const { return FromLocalTime(mBeginOnWall + SinceBegin(day, hour)); }

int Calendar::DayOf(int64_t date) const {
    return static_cast<int>(std::max<int64_t>(ToLocalTime(date) - mBeginOnWall, 0) / DAY) + 1;
}

double Calendar::HourOf(int64_t date) const {
    const int64_t inDay = ((ToLocalTime(date) - mBeginOnWall) % DAY + DAY) % DAY;
    return static_cast<double>(inDay) / static_cast<double>(HOUR);
}

const Calendar::Row* Calendar::Find(std::string_view event) const {
    const auto found = std::ranges::find(mRows, event, &Row::Event);
    return found == mRows.end() ? nullptr : &*found;
}

double Calendar::PlannedDaysOf(std::string_view event) const {
    const Row* row = Find(event);
    return row ? row->Hours * static_cast<double>(HOUR) / static_cast<double>(DAY) : 0;
}

EventTime Calendar::TimeOf(const Row& row, int day) const {
    const auto hours = [](double count) { return std::llround(count * static_cast<double>(HOUR)); };
    const int64_t begin = Date(day, row.Hour), end = begin + hours(row.Hours);
    return {begin, end, end + hours(row.PrizesHours)};
}

EventTime Calendar::Latest(std::string_view event, int64_t now) const {
    const Row* row = Find(event);
    const int month = (DayOf(now) - 1) / mDays;
    EventTime latest;
    for (int which = std::max(month - 1, 0); row && which <= month; ++which)
        for (const int day : row->Days)
            if (const EventTime time = TimeOf(*row, which * mDays + day); time.Begin <= now) latest = time;
    const auto forced = mForced.find(event);
    const bool isForced = forced != mForced.end() && forced->second.Begin <= now;
    return isForced && forced->second.Begin > latest.Begin ? forced->second : latest;
}

EventTime Calendar::Next(std::string_view event, int64_t now) const {
    const Row* row = Find(event);
    const int month = (DayOf(now) - 1) / mDays;
    const auto forced = mForced.find(event);
    if (forced != mForced.end() && forced->second.Begin > now) return forced->second;
    for (int which = month; row && which <= month + 1; ++which)
        for (const int day : row->Days)
            if (const EventTime time = TimeOf(*row, which * mDays + day); time.Begin > now) return time;
    return {};
}

EventTime Calendar::BegunIn(int minute, std::string_view event) const {
    constexpr int64_t MINUTE = 60'000;
    const EventTime time = Latest(event, (int64_t{minute} + 1) * MINUTE - 1);
    return time.Begin / MINUTE == minute ? time : EventTime();
}

void Calendar::Force(std::string_view event, int64_t now, double minutes) {
    const int64_t end = now + std::llround(minutes * 60'000);
    const Row* row = Find(event);
    const double prizesHours = row ? row->PrizesHours : 0;
    mForced[std::string(event)] = {now, end, end + std::llround(prizesHours * static_cast<double>(HOUR))};
}

}  // namespace qd::server
