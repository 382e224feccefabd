#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// Raiders come soon: until they begin the base works, and fleets come and go.
void Raid(BaseChange& base, const std::string& enemy);
std::vector<int> CallDefenders(BaseChange& base);            // they begin: fleets at home with nothing else to do
bool IsDefender(const Base& base, const BaseObject& fleet);  // at home, and fights for it and nothing else

// What the enemy carries, the same for each seed: one thing of each group.
Amounts RollLoot(const BaseChange& base, std::string_view enemy, uint32_t seed);

// After a victory over a fleet that has more to give. For so many coins each of them can be won again.
void BeginBlitz(BaseChange& base, const Fight& fight);
int BlitzPrice(const Definitions& known, std::string_view enemy);

}  // namespace qd::server
