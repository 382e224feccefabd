#include "Game/Utils/Stats/FleetCommanderXP.h"
#include "Game/Data/GameState.h"
#include "Lib/Engine/GameData/Context.h"
#include <algorithm>

namespace qd::FleetCommanderXP {

// The total experience that each level needs, beginning with the first level.
static const std::vector<int64_t>& Totals() {
    static const std::vector<int64_t> NONE{0};
    const std::vector<int64_t>& levels = GameState::CurrentLists().FleetCommanderXpLevels;
    return levels.empty() ? NONE : levels;
}

static int Cap(int maxLevel) {
    const int highest = static_cast<int>(Totals().size());
    return maxLevel == NO_LIMIT ? highest : std::clamp(maxLevel, 1, highest);
}

static int64_t TotalOf(int level) {
    return Totals()[static_cast<size_t>(std::clamp(level, 1, static_cast<int>(Totals().size())) - 1)];
}

Level GetFleetCommanderLevelFromTotalXP(int64_t totalXP, int maxLevel) {
    const int cap = Cap(maxLevel);
    int level = cap;
    while (level > 1 && TotalOf(level) > totalXP) --level;
    if (level == cap) return {level, 0, 0};
    return {level, totalXP - TotalOf(level), TotalOf(level + 1) - TotalOf(level)};
}

int64_t GetFleetCommanderTotalXP(int level, int64_t xp) { return TotalOf(level) + xp; }

int64_t GetFleetCommanderMaxXPGain(int64_t totalXP, int maxLevel) {
    return std::max<int64_t>(TotalOf(Cap(maxLevel)) - totalXP, 0);
}

int GetFleetCommanderCombatXPGain() { return Context::Root().GetValueOrElse("global.vars.fleetCommanderXPGain", 0); }

float GetFleetCommanderXPGainScale(int levelDiff) {
    for (const auto& range : GameState::CurrentLists().FleetCommanderXpGainScaleDatas)
        if (range->levelDiffMin <= levelDiff && levelDiff <= range->levelDiffMax) return range->xpScale;
    return 1;
}

static int XPPerHit(int targetLevel, int level, int gain) {
    constexpr float ROUNDING = 0.00001f;  // needed because 0.53 times 100 is a little less than 53 as a float
    return static_cast<int>(GetFleetCommanderXPGainScale(targetLevel - level) * static_cast<float>(gain) + ROUNDING);
}

static bool IsHalfUsed(int hit, int64_t overflow) { return hit >= 2 * overflow; }

HitXPResult GetFleetCommanderHitXPBonus(int targetLevel, int quantity, int startLevel, int64_t startXP, int maxLevel) {
    const int cap = Cap(maxLevel), gain = GetFleetCommanderCombatXPGain();
    if (startLevel >= cap) return {0, cap, TotalOf(cap)};
    HitXPResult hits{0, startLevel, startXP};
    while (quantity == NO_LIMIT || hits.Count < quantity) {
        const int hit = XPPerHit(targetLevel, hits.EndLevel, gain);
        if (hit < 1) break;
        hits.EndXP += hit;
        hits.EndLevel = GetFleetCommanderLevelFromTotalXP(hits.EndXP, maxLevel).Number;
        if (hits.EndLevel < cap) {
            ++hits.Count;
            continue;
        }
        return {hits.Count + (IsHalfUsed(hit, hits.EndXP - TotalOf(cap)) ? 1 : 0), cap, TotalOf(cap)};
    }
    return hits;
}

bool CanHaveFleetCommanderBonus(int targetLevel, int startLevel, int64_t startXP, int maxLevel) {
    const int cap = Cap(maxLevel);
    if (startLevel >= cap) return false;
    const int hit = XPPerHit(targetLevel, startLevel, GetFleetCommanderCombatXPGain());
    return hit >= 1 && IsHalfUsed(hit, startXP + hit - TotalOf(cap));
}

}  // namespace qd::FleetCommanderXP
