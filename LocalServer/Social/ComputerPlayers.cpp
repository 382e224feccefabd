#include "LocalServer/Social/ComputerPlayers.h"
#include "LocalServer/World/Record.h"
#include <fmt/format.h>

namespace qd::server {

Random SeededRandom(std::string_view question) {
    uint64_t seed = 14695981039346656037u;
    for (const char letter : question) seed = (seed ^ static_cast<unsigned char>(letter)) * 1099511628211u;
    Random chance(seed);
    // Random numbers with similar seeds begin similarly, so the first three numbers are skipped.
    for (int i = 0; i < 3; ++i) chance.Next();
    return chance;
}

void ComputerPlayers::Load(const Json& people) {
    mPeople = ReadRecord<std::vector<ComputerPlayer>>(people.at("people"));
    const Json& vote = people.at("vote");
    const Json& from = vote.at("awayFrom");
    const double hours = vote.at("inactiveHours").get<double>() + vote.at("voteHours").get<double>() + 1;
    mAbsence = {
        vote.at("leader"), from.at("day"), from.at("hour"), hours, vote.at("inactiveHours"), vote.at("voteHours")};
    mMedals.clear();
}

const ComputerPlayer* ComputerPlayers::Find(int id) const {
    const auto found = std::ranges::find(mPeople, id, &ComputerPlayer::Id);
    return found == mPeople.end() ? nullptr : &*found;
}

const ComputerPlayer* ComputerPlayers::Find(std::string_view name) const {
    const auto found = std::ranges::find(mPeople, name, &ComputerPlayer::Name);
    return found == mPeople.end() ? nullptr : &*found;
}

int64_t ComputerPlayers::AbsenceBegin(const Calendar& calendar, int64_t date) const {
    const int month = (calendar.DayOf(date) - 1) / calendar.DaysInMonth();
    return calendar.Date(month * calendar.DaysInMonth() + mAbsence.Day, mAbsence.Hour);
}

bool ComputerPlayers::IsAway(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const {
    if (person.Id != mAbsence.Who) return false;
    const int64_t from = AbsenceBegin(calendar, date);
    return date >= from && date < from + std::llround(mAbsence.Hours * static_cast<double>(Calendar::HOUR));
}

bool ComputerPlayers::IsOnline(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const {
    const double hour = calendar.HourOf(date);
    const auto covers = [hour](const std::pair<double, double>& span) {
        const auto& [from, to] = span;
        return from < to ? hour >= from && hour < to : hour >= from || hour < to;
    };
    return std::ranges::any_of(person.Online, covers) && !IsAway(person, calendar, date);
}

int64_t ComputerPlayers::NextDate(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const {
    constexpr int64_t STEP = Calendar::HOUR / 2;
    const int64_t latest = date + 7 * Calendar::DAY;
    date -= date % STEP;
    while (date < latest && !IsOnline(person, calendar, date)) date += STEP;
    return date;
}

EventTime ComputerPlayers::VoteTime(const Calendar& calendar, int64_t date) const {
    const int month = (calendar.DayOf(date) - 1) / calendar.DaysInMonth();
    const int day = month * calendar.DaysInMonth() + mAbsence.Day;
    const int64_t begin = calendar.Date(day, mAbsence.Hour + mAbsence.VoteAfter);
    const int64_t end = calendar.Date(day, mAbsence.Hour + mAbsence.VoteAfter + mAbsence.VoteHours);
    return {begin, end, calendar.Date(day, mAbsence.Hour + mAbsence.Hours)};
}

int64_t ComputerPlayers::LastSeen(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const {
    // Votes on a leader depend on how long the leader has been away. So the exact date is needed.
    if (IsAway(person, calendar, date)) return AbsenceBegin(calendar, date);
    constexpr int64_t STEP = Calendar::HOUR / 2;
    const int64_t earliest = date - 7 * Calendar::DAY;
    while (date > earliest && !IsOnline(person, calendar, date)) date -= STEP;
    return date;
}

int ComputerPlayers::MedalsOf(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const {
    std::vector<double>& days = mMedals[person.Id];
    if (days.empty()) days.push_back(person.Medals);
    const size_t day = static_cast<size_t>(calendar.DayOf(date)) - 1;
    while (days.size() <= day) {
        const double form = SeededRandom(fmt::format("medals {} {}", person.Id, days.size())).Range(0.9f, 1.1f);
        days.push_back(days.back() + person.PerDay * form);
    }
    return static_cast<int>(std::lround(days[day]));
}

}  // namespace qd::server
