#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// ---- The event in which victories earn points: HuntOrders.cpp ----

void UpdateHunt(BaseChange& base, const HuntTime& open);  // both dates in `open` are 0 while there is no hunt
void UpdateHunt(BaseChange& base, const MapPlan& plan);   // takes the dates from the hunt's sector in the plan
void EarnPoints(BaseChange& base, std::string_view enemy, std::string_view battleId);
std::string HuntLines(const BaseChange& base);  // for a client that has just signed in

}  // namespace qd::server
