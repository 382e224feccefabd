#pragma once
#include "LocalServer/Social/Calendar.h"
#include "Platform/Base/Random.h"
#include <vector>

namespace qd::server {

// A player whom the server plays. Whether computer players are online, how many medals they have and similar values
// depend only on the date.
struct ComputerPlayer {
    int Id = 0;
    std::string Name = {}, Voice = {}, Is = {};
    int Alliance = 0;  // the computer player's alliance when the world is created; 0: none
    // When the computer player is online, in hours of the day, such as 22 to 3.
    std::vector<std::pair<double, double>> Online = {};
    double Medals = 0, PerDay = 0, Fights = 0;
    int IsRival = 0;  // if 1, players are told when they pass this computer player in the ranking, or fall behind
    void Fields(auto& use) {
        use("id", Id), use("name", Name), use("voice", Voice), use("is", Is), use("alliance", Alliance);
        use("online", Online), use("medals", Medals), use("perDay", PerDay), use("fights", Fights);
        use("rival", IsRival);
    }
};

class ComputerPlayers {
public:
    void Load(const Json& people);  // throws an error if the document isn't valid
    const std::vector<ComputerPlayer>& All() const { return mPeople; }
    const ComputerPlayer* Find(int id) const;
    const ComputerPlayer* Find(std::string_view name) const;

    bool IsOnline(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const;
    // Whether the computer player is away for some days. This can happen once a month.
    bool IsAway(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const;
    int64_t NextDate(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const;
    // When the members of an alliance vote on whether their absent leader remains the leader.
    EventTime VoteTime(const Calendar& calendar, int64_t date) const;
    int64_t LastSeen(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const;
    int MedalsOf(const ComputerPlayer& person, const Calendar& calendar, int64_t date) const;
private:
    // When an alliance's leader goes away in the month of `date`.
    int64_t AbsenceBegin(const Calendar& calendar, int64_t date) const;
    std::vector<ComputerPlayer> mPeople;
    struct Absence {
        int Who = 0, Day = 0;
        double Hour = 0, Hours = 0;  // the hour at which the leader goes away, and for how many hours
        double VoteAfter = 0, VoteHours = 0;
    };
    Absence mAbsence;
    // For each computer player, the medals at the start of each day. Days are added when they are needed.
    mutable std::map<int, std::vector<double>> mMedals;
};

// Returns a random generator that always gives the same numbers for the same text, such as "war 5".
Random SeededRandom(std::string_view question);

}  // namespace qd::server
