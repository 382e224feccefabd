#pragma once
#include "LocalServer/Base/BaseChange.h"
#include "Platform/Base/Random.h"
#include <span>

namespace qd::server {

// Announces a raid. Until the battle begins, the base goes on working, and fleets can leave and return.
void AnnounceRaid(BaseChange& base, const std::string& enemy);
// Called when the battle begins. Returns the fleets at home, which now defend the base.
std::vector<int> CallDefenders(BaseChange& base);
bool IsDefender(const Base& base, const BaseObject& fleet);

// Choose what is in a box, or what a victory brings: one random item of each group. Pieces of a blueprint are left out
// if the player has enough of them. Items in `won` count as well, since the player will get them, too.
using Won = std::map<std::string, int>;
Amounts Roll(const BaseChange& base, std::span<const BoxItem> items, Random& random, const Won& won = {});
Amounts RollLoot(const BaseChange& base, std::string_view enemy, uint32_t seed, const Won& won = {});

// `ToLine` writes "TYPE:COUNT;TYPE:COUNT". `ReadLine` reads such a text and adds it to `won`.
std::string ToLine(const Won& won);
void ReadLine(std::string_view line, Won& won);

// `KeepLoot` stores the loot of a fleet's last victory, and `LastLoot` returns it. A second call of `RollLoot` could
// give other loot, for example if the player has completed a blueprint meanwhile.
void KeepLoot(Base& base, int fleet, const Amounts& loot);
Won LastLoot(const Base& base, int fleet);

// After a victory over a fleet, the player can buy further victories over the same kind of fleet without a battle.
// `BeginBlitz` offers them. `BlitzPrice` returns the price of the first one in coins.
void BeginBlitz(BaseChange& base, const Fight& fight);
int BlitzPrice(const Definitions& known, std::string_view enemy);

}  // namespace qd::server
