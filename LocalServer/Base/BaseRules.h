#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

// Decides which orders are allowed in a base, and carries them out. Each kind of order has a table in `Orders.h`; this
// class has what all of them share. The functions return the messages for the client. If an order is refused, the
// message says why.
class BaseRules {
public:
    explicit BaseRules(const Definitions& definitions) : mDefinitions(definitions) {}
    std::string Show(Player& player) const;  // the lines for the whole base, for a client that has just signed in
    std::string Run(Base& base, std::string_view line) const;
    // whether this word begins an order that isn't for a single object
    static bool IsOrderForBase(std::string_view word);
    static constexpr int64_t NEVER = std::numeric_limits<int64_t>::max();
    // Finishes all work that is due. `next` gets the date in milliseconds at which the next work is due.
    std::string Finish(Base& base, int64_t& next) const;
private:
    const Definitions& mDefinitions;
};

// Tells the client how much the player can own. Call this after a change of the base's main building (the bridge), of a
// storage or of research, since the limits depend on them.
void TellLimits(BaseChange& base);
int64_t BeginDueRaid(BaseChange& base);  // starts a raid that is due, and returns the date of the next one
void EndRaid(BaseChange& base, bool isBeaten);
void TellReports(BaseChange& base);      // tells the client how long ago each of the player's battles was
void TellDamage(BaseChange& base);       // tells a client that has just signed in which buildings are damaged
void UpdateAsteroids(BaseChange& base);  // finds out which asteroids are mined; call this after any change
// Call this after any change. It shows new missions, and ends those that are done.
void UpdateMissions(BaseChange& base);
// The ID of the object that tells the client how long a daily mission can still be done.
constexpr std::string_view DAILY_MISSION = "DailyMission";
void TellTimeLeft(BaseChange& base, const BaseObject& timed);

}  // namespace qd::server
