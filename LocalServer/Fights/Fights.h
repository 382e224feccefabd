#pragma once
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Battle/Battle.h"

namespace qd::server {

// ---- What a base sends into a battle, and what comes back ----

// Adds both sides to the battle, first the player's. Buildings are placed around `middle`.
void Prepare(const BaseChange& base, const Fight& fight, const Vector2& middle, battle::Battle& battle, int player);
void PrepareEnemy(const BaseChange& base, const Fight& fight, battle::Battle& battle);
// The middle of the base that is attacked. (0, 0): the battle isn't at a base.
Vector2 BattlefieldCentre(const BaseChange& base, const Fight& fight);
// Adds a fleet to the player's side of the battle. `player` may also be another player who comes to help.
void Reinforce(const BaseChange& base, const BaseObject& fleet, battle::Battle& battle, int player);
int MedalsFor(const BaseChange& base, const Fight& fight, int outcome);  // below 0: the player loses medals
// Applies a battle's results to the base: the health of the ships, what was won and lost, and the report.
void EndFight(BaseChange& base, const Fight& fight, battle::Battle& battle, int player, std::string_view battleId,
    const std::string& replay);

}  // namespace qd::server
