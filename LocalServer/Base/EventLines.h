#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// The dates of an event in milliseconds: when it begins, when it ends, when its shop closes, when it is announced, and
// when its final results come. A date that the event doesn't have is 0.
struct EventDates {
    int64_t Begin = 0, End = 0, Closes = 0, Announced = 0, Results = 0;
    // Clients identify the event by this number, "schId".
    int Number() const { return static_cast<int>(Begin / 60'000); }
};

// Appends the end of an event's description: its dates, and the line "end". Clients don't list the event before that
// line.
void AppendEventTimes(std::string& lines, const BaseObject& event, std::string_view category, const EventDates& dates);

double SecondsUntil(int64_t date);  // 0 if the date has passed

}  // namespace qd::server
