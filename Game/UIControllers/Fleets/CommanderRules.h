// What a fleet commander improves, and which fleets they can lead. These functions only read data.
#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <optional>

namespace qd {

class BaseFleetController;
class FleetCommanderController;

namespace CommanderRules {

// Returns the multiplier at a level, or nothing if the level is below the first one in `graph`. `graph` lists levels
// and their multipliers, such as "1:100,10:200". The multiplier changes evenly from one entry to the next. If an entry
// ends with ":C", its multiplier stays the same until the next entry.
std::optional<float> MultiplierAt(std::string_view graph, int level);

struct Bonus {
    std::string Name;  // such as "CMB_DAMAGE"
    // a definition that says which value of a ship is raised, and by how much; the raise is multiplied by `Multiplier`
    std::string Component;
    float Multiplier = 1;
    int SortOrder = 0;
};
// The bonuses that apply at a level, in their order. `names` lists all bonuses, separated by commas.
std::vector<Bonus> BonusesAt(std::string_view names, int level);
std::string EffectOf(const Bonus& bonus);  // such as "+12 %"

struct BonusCondition {
    std::string Text;  // coloured if the condition is met
    bool IsMet = false;
};
// Returns the text for a condition: how many ships of certain factions, hulls or roles the fleet needs. If `fleet` is
// null, the condition isn't met.
BonusCondition ConditionOf(std::string_view condition, const BaseFleetController* fleet);

bool IsAvailable(const BaseFleetController& fleet);  // whether the fleet is in the base and isn't fighting
// Whether the player can assign a commander to a fleet, and whether they can take the commander away from a fleet. If
// `fleetId` is empty, this is about any fleet that is in the base.
struct Orders {
    bool CanAssign = false, CanUnassign = false;
};
Orders OrdersOf(const FleetCommanderController& commander, std::string_view fleetId, int availableFleets);

}  // namespace CommanderRules
}  // namespace qd
