#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// ---- The event in which victories earn points: HuntOrders.cpp ----

void UpdateHunt(BaseChange& base, const HuntTime& open);  // zeros while none goes on
void UpdateHunt(BaseChange& base, const MapPlan& plan);   // as long as its sector is open
void EarnPoints(BaseChange& base, std::string_view enemy, std::string_view battleId);
std::string HuntLines(const BaseChange& base);  // for a client that has just seen the base

}  // namespace qd::server
