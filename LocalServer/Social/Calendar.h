#pragma once
#include "Platform/Base/JsonForward.h"
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace qd::server {

// When something is on, as dates in milliseconds. `Begin` names it, too: there is no other one at that time.
struct EventTime {
    int64_t Begin = 0, End = 0;
    int64_t Closes = 0;  // prizes can be taken until then
    bool IsOn(int64_t now) const { return now >= Begin && now < End; }
    bool IsOpen(int64_t now) const { return now >= Begin && now < Closes; }
};

// What is on in the ring, and when: a month of 28 days, which begins anew. Day 1 is the world's first one. Hours are
// those of this device's clock, in summer and in winter.
//
//     const EventTime war = calendar.Latest("war", now);
//     if (war.IsOn(now)) …
class Calendar {
public:
    static constexpr int64_t HOUR = 3'600'000, DAY = 24 * HOUR;

    void Load(const Json& calendar);  // throws when it isn't one
    static int64_t MidnightBefore(int64_t date);
    void SetBegin(int64_t date);
    void SetDay(int day, double hour, int64_t now);  // that is now
    int64_t Begin() const { return mBegin; }
    int64_t Date(int day, double hour) const;
    int DayOf(int64_t date) const;  // from 1 on, and beyond the month
    int DayOfMonth(int64_t date) const { return (DayOf(date) - 1) % mDays + 1; }
    double HourOf(int64_t date) const;
    int DaysInMonth() const { return mDays; }
    // How long it lasts as planned, also while `Force` makes it shorter: captains then bring as much in less time.
    double DaysOf(std::string_view event) const;

    // "table", "war" or "campaign": the one that is on, or the last one; all dates are 0 before the first.
    EventTime Latest(std::string_view event, int64_t now) const;
    EventTime Next(std::string_view event, int64_t now) const;  // that hasn't begun
    bool IsKnown(std::string_view event) const { return Find(event) != nullptr; }
    // Lets it begin now and last for some minutes, for those who build or test it.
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
