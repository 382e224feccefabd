#pragma once
#include "LocalServer/Base/BaseChange.h"
#include "Platform/Base/Random.h"
#include <span>

namespace qd::server {

// Announces a raid. Until the raiders attack, the base goes on working, and fleets can leave and return.
void Raid(BaseChange& base, const std::string& enemy);
// Called when a raid begins: returns the fleets at home, which now fight.
std::vector<int> CallDefenders(BaseChange& base);
// Whether the fleet is at home and free to defend the base.
bool IsDefender(const Base& base, const BaseObject& fleet);

// Chooses one item of each group at random, for the contents of a box or the loot of an enemy. Leaves out blueprints
// that the player has completed, or completes with the pieces in `won`.
using Won = std::map<std::string, int>;
Amounts Roll(const BaseChange& base, std::span<const BoxItem> items, Random& random, const Won& won = {});
Amounts RollLoot(const BaseChange& base, std::string_view enemy, uint32_t seed, const Won& won = {});

// `ToLine` writes "TYPE:COUNT;TYPE:COUNT". `ReadLine` reads such a text and adds it to `won`.
std::string ToLine(const Won& won);
void ReadLine(std::string_view line, Won& won);

// Stores and returns the loot of a fleet's last victory. It can't be chosen at random again, since it may have
// completed a blueprint, which then would be left out.
void KeepLoot(Base& base, int fleet, const Amounts& loot);
Won LastLoot(const Base& base, int fleet);

// `BeginBlitz` offers further victories over a fleet that was beaten just now. `BlitzPrice` returns the price of the
// first one in coins.
void BeginBlitz(BaseChange& base, const Fight& fight);
int BlitzPrice(const Definitions& known, std::string_view enemy);

}  // namespace qd::server
