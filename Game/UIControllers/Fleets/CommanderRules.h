// What a fleet commander improves, and which fleets they can lead. These functions only read data.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <optional>

namespace qd {

class BaseFleetController;
class FleetCommanderController;

namespace CommanderRules {

// The multiplier at a level. `graph` is a list of levels and multipliers. "1:100,10:200" rises evenly from 100 at level
// 1 to 200 at level 10. After an entry with a "C", such as "3:2:C", the multiplier stays the same until the next entry.
// Returns nothing for levels before the first entry.
std::optional<float> MultiplierAt(std::string_view graph, int level);

struct Bonus {
    std::string Name;       // such as "CMB_DAMAGE"
    std::string Component;  // the definition that contains the effect, which is multiplied
    float Multiplier = 1;
    int SortOrder = 0;
};
// The bonuses that apply at a level, in their order. `names` lists all bonuses, separated by commas.
std::vector<Bonus> BonusesAt(std::string_view names, int level);
std::string EffectOf(const Bonus& bonus);  // such as "+12 %"

struct Condition {
    std::string Text;  // coloured if the condition is met
    bool IsMet = false;
};
// Returns the text for a condition such as "hull:frigate:2,role:fighter:1". If `fleet` is null, the condition isn't
// met.
Condition ConditionOf(std::string_view condition, const BaseFleetController* fleet);

bool IsAvailable(const BaseFleetController& fleet);  // whether the fleet is in the base and isn't fighting
// What the player can do with one of their commanders. If `fleetId` is set, this is about that fleet, otherwise about
// all fleets.
struct Orders {
    bool CanAssign = false, CanUnassign = false;
};
Orders OrdersOf(const FleetCommanderController& commander, std::string_view fleetId, int availableFleets);

}  // namespace CommanderRules
}  // namespace qd
