#pragma once
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Battle/Battle.h"

namespace qd::server {

class LocalServer;

// ---- What is fought over a base's fleets and buildings ----

// Lets those begin that an order or raiders have announced.
void BeginFights(LocalServer& server, Player& player);
// For a client that has just seen the base: where one is going on.
std::string FightLines(LocalServer& server, const Player& player);

// The player's fleet joins a battle that goes on, and its client is led there.
void Help(LocalServer& server, Player& player, const Fight& fight, int fleet);

// Raiders are here: who is at home defends the base.
void Raid(BaseChange& base, const std::string& enemy);
void CallDefenders(BaseChange& base);
// The player's own take part first.
void Prepare(const BaseChange& base, const Fight& fight, battle::Battle& battle, int player);
void PrepareEnemy(const BaseChange& base, const Fight& fight, battle::Battle& battle);
Vector2 MiddleOf(const BaseChange& base, const Fight& fight);  // of the battle, in the base
// Another fleet of theirs comes to help, or their first one.
void Reinforce(const BaseChange& base, const BaseObject& fleet, battle::Battle& battle, int player);
// Who comes home, and how; what was won and lost, and the report.
void EndFight(BaseChange& base, const Fight& fight, battle::Battle& battle, int player, std::string_view battleId,
    const std::string& replay);

// What the enemy carries, the same for each seed: one thing of each group.
Amounts RollLoot(const BaseChange& base, std::string_view enemy, uint32_t seed);

// After a victory over a fleet that has more to give. For so many coins each of them can be won again.
void BeginBlitz(BaseChange& base, const Fight& fight);
int BlitzPrice(const Definitions& known, std::string_view enemy);

void GivePrize(BaseChange& base, std::string_view prize, int count);  // of an event, with its news

// ---- The hunt ----

void FollowHunt(BaseChange& base, const HuntTime& open);  // zeros while none goes on
void EarnPoints(BaseChange& base, std::string_view enemy, std::string_view battleId);
std::string HuntLines(const BaseChange& base);  // for a client that has just seen the base

}  // namespace qd::server
