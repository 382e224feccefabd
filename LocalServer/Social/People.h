#pragma once
#include "LocalServer/Social/Calendar.h"
#include "Platform/Base/Random.h"
#include <vector>

namespace qd::server {

// The captains of the ring: who they are, and what follows of them from the date alone.
struct Person {
    int Id = 0;
    std::string Name = {}, Voice = {}, Is = {};
    int Alliance = 0;                                    // at the world's beginning; 0: none
    std::vector<std::pair<double, double>> Online = {};  // hours; from 22 to 3 goes over midnight
    double Medals = 0, PerDay = 0, Fights = 0;
    int IsRival = 0;  // players are told when one of them passes the other on the board
    void Fields(auto& use) {
        use("id", Id), use("name", Name), use("voice", Voice), use("is", Is), use("alliance", Alliance);
        use("online", Online), use("medals", Medals), use("perDay", PerDay), use("fights", Fights);
        use("rival", IsRival);
    }
};

class People {
public:
    void Load(const Json& people);  // throws when they can't be read
    const std::vector<Person>& All() const { return mPeople; }
    const Person* Find(int id) const;
    const Person* Find(std::string_view name) const;

    bool IsOnline(const Person& person, const Calendar& calendar, int64_t date) const;
    bool IsAway(const Person& person, const Calendar& calendar, int64_t date) const;  // for days, once a month
    // the next time somebody comes who isn't there
    int64_t NextDate(const Person& person, const Calendar& calendar, int64_t date) const;
    // The vote on their leader while she is away: votes from its beginning to its end, then she is back soon.
    EventTime VoteTime(const Calendar& calendar, int64_t date) const;
    int64_t LastSeen(const Person& person, const Calendar& calendar, int64_t date) const;
    int MedalsOf(const Person& person, const Calendar& calendar, int64_t date) const;
private:
    int64_t AwayFrom(const Calendar& calendar, int64_t date) const;  // in that month
    std::vector<Person> mPeople;
    struct Absence {
        int Who = 0, Day = 0;
        double Hour = 0, Hours = 0;  // until she is back
        double VoteAfter = 0, VoteHours = 0;
    };
    Absence mAbsence;
    // medals at the beginning of each day, as far as somebody has asked
    mutable std::map<int, std::vector<double>> mMedals;
};

// Chance that is the same whenever it is asked for: "war 5".
Random ChanceOf(std::string_view question);

}  // namespace qd::server
