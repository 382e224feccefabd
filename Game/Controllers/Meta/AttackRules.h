#pragma once
#include <string_view>

namespace qd {

class MetaObjectController;
class ProxyFleet;

// Decides by levels whom a fleet may attack, guard or escort. Menus and marks use it to show beforehand what the server
// will allow. Where the definitions set no limit, everything is allowed.
namespace AttackRules {
enum class TargetLevel { TOO_LOW = -1, OK, TOO_HIGH };

// `threshold` is the greatest difference between the levels. Two fleets of at least the level `freeForAll` may always
// fight.
TargetLevel CanFleetAttackTarget(int attacker, int target, int threshold, int freeForAll);
// `hasDreadnought` says whether one of the two fleets has a dreadnought.
TargetLevel CanFleetAttackFleet(int attacker, int target, int mapId, bool hasDreadnought);
TargetLevel CanFleetAttackBase(int attacker, int base);  // also decides whether the fleet may guard the base
TargetLevel CanFleetEscortFleet(int escort, int target, bool hasDreadnought);
// Whether the levels are so close that the map marks the fleet as a target.
bool IsSafeFleetTarget(int fleet, int target);

// The reason why a fleet can't attack a target, whatever their levels are.
enum class Spared { NO, FLAGSHIP_AND_ALLY = -1, ESCORT = -2 };
Spared IsSpared(const ProxyFleet& fleet, const MetaObjectController& target);

// Whether the target's level suits the fleet, in the words that menus use: "normal", "toohigh", "toolow", "unknown".
std::string_view LevelDiffContextState(int fleetLevel, const MetaObjectController& target, bool hasDreadnought);
// Both functions write to "meta.contextMenu", for the menu that is open on `target`. `selected` is the player's fleet.
// Either pointer may be null.
void UpdateLevelDiffContextState(const ProxyFleet* selected, const MetaObjectController* target);
void UpdateValidTargetContextState(const ProxyFleet* selected, const MetaObjectController* target);
}  // namespace AttackRules

}  // namespace qd
