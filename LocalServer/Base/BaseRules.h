#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

// Decides which orders are allowed in a base, and carries them out. Each kind of order has a table in `Orders.h`; this
// class has what all of them share. Its functions return the messages for the client, such as the reason why an order
// is refused.
class BaseRules {
public:
    explicit BaseRules(const Definitions& definitions) : mDefinitions(definitions) {}
    std::string Show(Player& player) const;  // the lines for the whole base, for a client that has just signed in
    std::string Run(Base& base, std::string_view line) const;
    // True for words that begin an order which isn't for a single object.
    static bool IsOrderForBase(std::string_view word);
    static constexpr int64_t NEVER = std::numeric_limits<int64_t>::max();
    // Finishes all work that is due. `next` gets the date in milliseconds at which the next work is due.
    std::string Finish(Base& base, int64_t& next) const;
private:
    const Definitions& mDefinitions;
};

// Tells the client how much the player can own. Call this after a change of the bridge (the main building), of a
// storage or of research.
void TellLimits(BaseChange& base);
int64_t BeginDueRaid(BaseChange& base);  // also returns the date of the next raid
void EndRaid(BaseChange& base, bool isBeaten);
void PauseRaids(Base& base);  // begins the time between the last raid and the next one
void TellReports(BaseChange& base);
void TellDamage(BaseChange& base);       // lists the damaged buildings for a client that has just signed in
void UpdateAsteroids(BaseChange& base);  // finds out which asteroids are mined; call this after any change
// Call this after any change. It shows new missions, and ends those that are done.
void UpdateMissions(BaseChange& base);
// The ID of the object that tells the client how long a daily mission can still be done.
constexpr std::string_view DAILY_MISSION = "DailyMission";
void TellTimeLeft(BaseChange& base, const BaseObject& timed);

}  // namespace qd::server
