// How fleet commanders rise. A total is all the experience that one has ever had; `maxLevel` is where they stop, or -1
// for the highest level that there is. The numbers come from the definitions.
#pragma once
#include <cstdint>

namespace qd::FleetCommanderXP {

constexpr int NO_LIMIT = -1;

// A level with the XP that the commander has in it, and what it takes; both are 0 at the cap.
struct Level {
    int Number;
    int64_t XP, LevelXP;
};
Level GetFleetCommanderLevelFromTotalXP(int64_t totalXP, int maxLevel = NO_LIMIT);
int64_t GetFleetCommanderTotalXP(int level, int64_t xp);
int64_t GetFleetCommanderMaxXPGain(int64_t totalXP, int maxLevel = NO_LIMIT);  // how much XP is missing to the cap

int GetFleetCommanderCombatXPGain();
float GetFleetCommanderXPGainScale(int levelDiff);  // `levelDiff`: the target's level minus the commander's

// How many of `quantity` hits on targets of a level bring XP, and the level and XP after them. The hit that reaches the
// cap counts if at least half of its XP fits below that.
struct Hits {
    int Count, EndLevel;
    int64_t EndXP;
};
Hits GetFleetCommanderHitXPBonus(
    int targetLevel, int quantity, int startLevel, int64_t startXP, int maxLevel = NO_LIMIT);
bool CanHaveFleetCommanderBonus(int targetLevel, int startLevel, int64_t startXP, int maxLevel = NO_LIMIT);

}  // namespace qd::FleetCommanderXP
