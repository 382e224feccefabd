#pragma once
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Battle/Battle.h"

namespace qd::server {

// ---- What a base sends into a battle, and what comes back ----

// Lets both sides join the battle, the player's first. Buildings stand around `middle`.
void Prepare(const BaseChange& base, const Fight& fight, const Vector2& middle, battle::Battle& battle, int player);
void PrepareEnemy(const BaseChange& base, const Fight& fight, battle::Battle& battle);
Vector2 MiddleOf(const BaseChange& base, const Fight& fight);  // of the battle, in the base
// Another fleet of that player joins the battle, or the first one of a helper.
void Reinforce(const BaseChange& base, const BaseObject& fleet, battle::Battle& battle, int player);
int MedalsFor(const BaseChange& base, const Fight& fight, int outcome);  // below 0: so many are lost
// Brings a battle's results into the base: who comes home, and how; what was won and lost, and the report.
void EndFight(BaseChange& base, const Fight& fight, battle::Battle& battle, int player, std::string_view battleId,
    const std::string& replay);

}  // namespace qd::server
