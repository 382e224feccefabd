#pragma once
#include <string_view>

namespace qd {

class MetaObjectController;
class ProxyFleet;

// Whom a fleet may attack, guard or escort. This depends on the levels of both. Menus and marks show the result before
// the player gives an order. The server has the same rules. Without limits in the definitions, everything is allowed.
namespace AttackRules {
enum class TargetLevel { TOO_LOW = -1, OK, TOO_HIGH };

// `threshold` is the greatest allowed difference between the levels. If both fleets have at least the level
// `freeForAll`, they may always fight.
TargetLevel CanFleetAttackTarget(int attacker, int target, int threshold, int freeForAll);
// `hasDreadnought` is true if one of the two fleets has a dreadnought.
TargetLevel CanFleetAttackFleet(int attacker, int target, int mapId, bool hasDreadnought);
TargetLevel CanFleetAttackBase(int attacker, int base);  // the same rule applies to guarding a base
TargetLevel CanFleetEscortFleet(int escort, int target, bool hasDreadnought);
// Whether the levels of both fleets are close enough for an attack.
bool IsSafeFleetTarget(int fleet, int target);

// Why a fleet may never attack a target, at any level.
enum class AttackBan { NO, FLAGSHIP_AND_ALLY = -1, ESCORT = -2 };
AttackBan FindAttackBan(const ProxyFleet& fleet, const MetaObjectController& target);

// Compares the target's level with the fleet's level: "normal", "toohigh", "toolow" or "unknown". Menus use these
// words.
std::string_view LevelDiffContextState(int fleetLevel, const MetaObjectController& target, bool hasDreadnought);
// Both functions write values for the menu that is open on `target`: whether its level is close enough for an attack,
// and whether the attack is allowed at all. `selected` is the player's fleet. Both pointers may be null.
void UpdateLevelDiffContextState(const ProxyFleet* selected, const MetaObjectController* target);
void UpdateValidTargetContextState(const ProxyFleet* selected, const MetaObjectController* target);
}  // namespace AttackRules

}  // namespace qd
