#pragma once
#include "LocalServer/Social/Calendar.h"
#include "Platform/Base/Random.h"
#include <vector>

namespace qd::server {

// The captains of the ring. Whether they are online, how many medals they have and the like is computed from the date
// alone.
struct Person {
    int Id = 0;
    std::string Name = {}, Voice = {}, Is = {};
    int Alliance = 0;                                    // the alliance at the world's beginning; 0: none
    std::vector<std::pair<double, double>> Online = {};  // hours of the day, such as 22 to 3
    double Medals = 0, PerDay = 0, Fights = 0;
    int IsRival = 0;  // players are told when they pass this captain in the ranking, or fall behind
    void Fields(auto& use) {
        use("id", Id), use("name", Name), use("voice", Voice), use("is", Is), use("alliance", Alliance);
        use("online", Online), use("medals", Medals), use("perDay", PerDay), use("fights", Fights);
        use("rival", IsRival);
    }
};

class People {
public:
    void Load(const Json& people);  // throws an error if the document isn't valid
    const std::vector<Person>& All() const { return mPeople; }
    const Person* Find(int id) const;
    const Person* Find(std::string_view name) const;

    bool IsOnline(const Person& person, const Calendar& calendar, int64_t date) const;
    // Each month, a captain can be away for some days.
    bool IsAway(const Person& person, const Calendar& calendar, int64_t date) const;
    // Returns the next date at which the captain comes online.
    int64_t NextDate(const Person& person, const Calendar& calendar, int64_t date) const;
    // The time of the vote on a leader who is away: from the first vote to the last. The leader comes back soon after
    // it.
    EventTime VoteTime(const Calendar& calendar, int64_t date) const;
    int64_t LastSeen(const Person& person, const Calendar& calendar, int64_t date) const;
    int MedalsOf(const Person& person, const Calendar& calendar, int64_t date) const;
private:
    // The date in that month from which the leader is away.
    int64_t AwayFrom(const Calendar& calendar, int64_t date) const;
    std::vector<Person> mPeople;
    struct Absence {
        int Who = 0, Day = 0;
        double Hour = 0, Hours = 0;  // the hour at which she leaves, and how long she is away
        double VoteAfter = 0, VoteHours = 0;
    };
    Absence mAbsence;
    // The medals at the beginning of each day, as far as they were needed.
    mutable std::map<int, std::vector<double>> mMedals;
};

// Returns a random generator that always gives the same numbers for the same question, such as "war 5".
Random ChanceOf(std::string_view question);

}  // namespace qd::server
