#pragma once
#include <string_view>

namespace qd {

class MetaObjectController;
class ProxyFleet;

// Whom a fleet may attack, guard or escort by its level. The server decides; menus and marks show it beforehand. Where
// the definitions say nothing, all is allowed.
namespace AttackRules {
enum class TargetLevel { TOO_LOW = -1, OK, TOO_HIGH };

// `threshold` is the greatest difference between the levels. Two fleets of at least the level `freeForAll` may always
// fight.
TargetLevel CanFleetAttackTarget(int attacker, int target, int threshold, int freeForAll);
// `hasDreadnought`: one of the two fleets has one.
TargetLevel CanFleetAttackFleet(int attacker, int target, int mapId, bool hasDreadnought);
TargetLevel CanFleetAttackBase(int attacker, int base);  // or guard it
TargetLevel CanFleetEscortFleet(int escort, int target, bool hasDreadnought);
// whether the levels are close enough for the map to mark it as a target
bool IsSafeFleetTarget(int fleet, int target);

// Targets that a fleet can't attack, whatever their levels are.
enum class Spared { NO, FLAGSHIP_AND_ALLY = -1, ESCORT = -2 };
Spared IsSpared(const ProxyFleet& fleet, const MetaObjectController& target);

// Whether the target's level suits the fleet, as menus read it: "normal", "toohigh", "toolow", "unknown".
std::string_view LevelDiffContextState(int fleetLevel, const MetaObjectController& target, bool hasDreadnought);
// These write to "meta.contextMenu", for the menu that is open on `target`. `selected` is the player's fleet. Either
// may be missing.
void UpdateLevelDiffContextState(const ProxyFleet* selected, const MetaObjectController* target);
void UpdateValidTargetContextState(const ProxyFleet* selected, const MetaObjectController* target);
}  // namespace AttackRules

}  // namespace qd
