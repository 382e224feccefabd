#pragma once
#include "LocalServer/World/World.h"

namespace qd::server {

// When an event begins, ends and closes its shop, is announced, and has its final results: dates in milliseconds; 0
// for one that it doesn't have.
struct EventDates {
    int64_t Begin = 0, End = 0, Closes = 0, Announced = 0, Results = 0;
    int Number() const { return static_cast<int>(Begin / 60'000); }  // clients know it by that, as "schId"
};

// The last lines of an event: its times, and "end". Clients list an event only once they have these.
void AppendEventTimes(std::string& lines, const BaseObject& event, std::string_view category, const EventDates& dates);

double SecondsUntil(int64_t date);  // 0 once it is over

}  // namespace qd::server
