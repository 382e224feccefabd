#pragma once
#include "Platform/Base/JsonForward.h"
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace qd::server {

// The dates of an event, in milliseconds. `Begin` also identifies the event.
struct EventTime {
    int64_t Begin = 0, End = 0;
    int64_t Closes = 0;  // until then, players can claim prizes
    bool IsOn(int64_t now) const { return now >= Begin && now < End; }
    bool IsOpen(int64_t now) const { return now >= Begin && now < Closes; }
};

// The calendar of the game's events. It has 28 days and then starts again. Day 1 was the day on which the world was
// created. Hours are in the local time of this device.
//
//     const EventTime war = calendar.Latest("war", now);
//     if (war.IsOn(now)) …
class Calendar {
public:
    static constexpr int64_t HOUR = 3'600'000, DAY = 24 * HOUR;

    void Load(const Json& calendar);  // throws an error if it isn't valid
    static int64_t MidnightBefore(int64_t date);
    void SetBegin(int64_t date);
    void SetDay(int day, double hour, int64_t now);  // sets the calendar so that `now` is this day and hour
    int64_t Begin() const { return mBegin; }
    int64_t Date(int day, double hour) const;
    int DayOf(int64_t date) const;  // days since the world was created, beginning with 1; not limited to 28
    int DayOfMonth(int64_t date) const { return (DayOf(date) - 1) % mDays + 1; }
    double HourOf(int64_t date) const;
    int DaysInMonth() const { return mDays; }
    // The planned duration of an event. It stays the same if `Force` makes the event shorter, so that computer players
    // still earn as many points as usual.
    double PlannedDaysOf(std::string_view event) const;

    // The dates of the event "table", "war" or "campaign" that is on now, or was on last. All dates are 0 if there was
    // none yet.
    EventTime Latest(std::string_view event, int64_t now) const;
    EventTime Next(std::string_view event, int64_t now) const;
    // The dates of the event that began in this minute since 1970. All dates are 0 if there was none.
    EventTime BegunIn(int minute, std::string_view event) const;
    bool IsKnown(std::string_view event) const { return Find(event) != nullptr; }
    // Begins an event now and ends it after some minutes, for development and tests.
    void Force(std::string_view event, int64_t now, double minutes);
private:
    struct Row {
        std::string Event = {};
        std::vector<int> Days = {};
        double Hour = 0, Hours = 0, PrizesHours = 0;
    };
    const Row* Find(std::string_view event) const;
    EventTime TimeOf(const Row& row, int day) const;

    std::vector<Row> mRows;
    std::map<std::string, EventTime, std::less<>> mForced;
    int64_t mBegin = 0, mBeginOnWall = 0;
    int mDays = 28;
};

}  // namespace qd::server
