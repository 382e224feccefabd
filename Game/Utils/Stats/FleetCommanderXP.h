// The levels and the experience of fleet commanders. A total is all the experience that a commander has ever got.
// `maxLevel` is the highest level that the commander can reach, or -1 if only the definitions limit it. All numbers
// come from the definitions.
#pragma once
#include <cstdint>

namespace qd::FleetCommanderXP {

constexpr int NO_LIMIT = -1;

// `XP` is what the commander has got in this level, and `LevelXP` is what the level needs. At the highest level, both
// are 0.
struct Level {
    int Number;
    int64_t XP, LevelXP;
};
Level GetFleetCommanderLevelFromTotalXP(int64_t totalXP, int maxLevel = NO_LIMIT);
int64_t GetFleetCommanderTotalXP(int level, int64_t xp);
// how much XP the commander needs to reach the highest level
int64_t GetFleetCommanderMaxXPGain(int64_t totalXP, int maxLevel = NO_LIMIT);

int GetFleetCommanderCombatXPGain();
float GetFleetCommanderXPGainScale(int levelDiff);  // `levelDiff`: the target's level minus the commander's

// A commander's level and XP after several hits on targets of one level. `Count` is the number of hits that give XP.
// The hit that brings the commander to the highest level is left out if less than half of its XP is needed.
struct HitXPResult {
    int Count, EndLevel;
    int64_t EndXP;
};
HitXPResult GetFleetCommanderHitXPBonus(
    int targetLevel, int quantity, int startLevel, int64_t startXP, int maxLevel = NO_LIMIT);
bool CanHaveFleetCommanderBonus(int targetLevel, int startLevel, int64_t startXP, int maxLevel = NO_LIMIT);

}  // namespace qd::FleetCommanderXP
