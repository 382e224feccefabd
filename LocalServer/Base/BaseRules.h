#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

// What may be done in a base, and what comes of it. The orders are rows in the rulebooks of `Orders.h`; here is what
// all of them share. Members answer with the lines that tell the client; a refusal is "v,ID,ad,REASON".
class BaseRules {
public:
    explicit BaseRules(const Definitions& definitions) : mDefinitions(definitions) {}
    std::string Show(Player& player) const;                    // the whole base, for a client that knows nothing
    std::string Run(Base& base, std::string_view line) const;  // "c 34 u,1", "n OreMineA"
    static bool IsPlainOrder(std::string_view word);           // "n"
    static constexpr int64_t NEVER = std::numeric_limits<int64_t>::max();
    // Ends what is due. `next` becomes the date in milliseconds at which something else will be.
    std::string Finish(Base& base, int64_t& next) const;
private:
    const Definitions& mDefinitions;
};

// Called after a change of what sets limits: a bridge, a storage, research.
void TellLimits(BaseChange& base);
int64_t BeginDueRaid(BaseChange& base);  // lets raiders come who are due, and says when the next ones will be
void EndRaid(BaseChange& base, bool isBeaten);
void TellReports(BaseChange& base);      // how long ago battles were
void TellDamage(BaseChange& base);       // to a client that has just seen the base
void UpdateAsteroids(BaseChange& base);  // after any change: asteroids beside a mine get used up
// Called after any change: shows the next missions, and ends those that are done.
void UpdateMissions(BaseChange& base);
// The object that says how long a daily mission can still be done.
constexpr std::string_view DAILY_MISSION = "DailyMission";
void TellTimeLeft(BaseChange& base, const BaseObject& timed);

}  // namespace qd::server
