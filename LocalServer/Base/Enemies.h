#pragma once
#include "LocalServer/Base/BaseChange.h"
#include "Platform/Base/Random.h"
#include <span>

namespace qd::server {

// Announces raiders. Until they attack, the base goes on working, and fleets come and go.
void Raid(BaseChange& base, const std::string& enemy);
std::vector<int> CallDefenders(BaseChange& base);            // as raiders begin: fleets at home, which now fight
bool IsDefender(const Base& base, const BaseObject& fleet);  // at home, and fights for it and nothing else

// Chooses one thing of each group, as boxes and enemies bring them. Blueprints that are complete don't come any more,
// nor those that `won` has completed.
using Won = std::map<std::string, int>;
Amounts Roll(const BaseChange& base, std::span<const BoxItem> items, Random& random, const Won& won = {});
Amounts RollLoot(const BaseChange& base, std::string_view enemy, uint32_t seed, const Won& won = {});

// "TYPE:COUNT;TYPE:COUNT", and back: `ReadLine` adds to what was won before.
std::string ToLine(const Won& won);
void ReadLine(std::string_view line, Won& won);

// What a fleet's last victory has brought. It can't be rolled once more: a blueprint may have become whole by it.
void KeepLoot(Base& base, int fleet, const Amounts& loot);
Won LastLoot(const Base& base, int fleet);

// After a victory over a fleet that has more to give. `BlitzPrice`: the coins for the first further victory.
void BeginBlitz(BaseChange& base, const Fight& fight);
int BlitzPrice(const Definitions& known, std::string_view enemy);

}  // namespace qd::server
