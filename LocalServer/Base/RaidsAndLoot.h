#pragma once
#include "LocalServer/Base/BaseChange.h"
#include "Platform/Base/Random.h"
#include <span>

namespace qd::server {

// Announces a raid. Until the battle begins, the base goes on working, and fleets can leave and return.
void AnnounceRaid(BaseChange& base, const std::string& enemy);
// Returns the fleets at home, which defend the base in the battle that begins now.
std::vector<int> CallDefenders(BaseChange& base);
bool IsDefender(const Base& base, const BaseObject& fleet);

// Choose what is in a box, or what a victory brings: one random item of each group. Pieces of a blueprint are left out
// if the player has enough of them, including those in `won`.
using Won = std::map<std::string, int>;
Amounts Roll(const BaseChange& base, std::span<const BoxItem> items, Random& random, const Won& won = {});
Amounts RollLoot(const BaseChange& base, std::string_view enemy, uint32_t seed, const Won& won = {});

// `ToLine` writes "TYPE:COUNT;TYPE:COUNT". `ReadLine` reads such a text and adds it to `won`.
std::string ToLine(const Won& won);
void ReadLine(std::string_view line, Won& won);

// `KeepLoot` stores the loot of a fleet's last victory, and `LastLoot` returns it, since a second call of `RollLoot`
// could give other loot.
void KeepLoot(Base& base, int fleet, const Amounts& loot);
Won LastLoot(const Base& base, int fleet);

// After a victory over a fleet, `BeginBlitz` offers the player further victories over the same kind of fleet without a
// battle. `BlitzPrice` is the price of the first one in coins.
void BeginBlitz(BaseChange& base, const Fight& fight);
int BlitzPrice(const Definitions& known, std::string_view enemy);

}  // namespace qd::server
