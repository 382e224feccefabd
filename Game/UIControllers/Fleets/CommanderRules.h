// What a fleet commander brings, and which fleets they can lead. These functions change nothing.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <optional>

namespace qd {

class BaseFleetController;
class FleetCommanderController;

namespace CommanderRules {

// The multiplier at a level. The graph "1:100,10:200" rises evenly from 100 at level 1 to 200 at level 10. After a
// point such as "3:2:C" the value stays until the next one. Empty below the first level.
std::optional<float> MultiplierAt(std::string_view graph, int level);

struct Bonus {
    std::string Name;       // "CMB_DAMAGE"
    std::string Component;  // the definition whose effect it multiplies
    float Multiplier = 1;
    int SortOrder = 0;
};
// The bonuses that apply at a level, in their order. `names` lists all bonuses, separated by commas.
std::vector<Bonus> BonusesAt(std::string_view names, int level);
std::string EffectOf(const Bonus& bonus);  // "+12 %"

struct Condition {
    std::string Text;  // in colour if the condition is met
    bool IsMet = false;
};
// Returns a condition such as "hull:frigate:2,role:fighter:1" in words. Without a fleet, the condition isn't met.
Condition ConditionOf(std::string_view condition, const BaseFleetController* fleet);

bool IsAvailable(const BaseFleetController& fleet);  // whether the fleet is in the base, and in no battle
// The orders that are offered for one of the player's commanders. With `fleetId` they are for that fleet, without it
// for all fleets.
struct Orders {
    bool CanAssign = false, CanUnassign = false;
};
Orders OrdersOf(const FleetCommanderController& commander, std::string_view fleetId, int availableFleets);

}  // namespace CommanderRules
}  // namespace qd
