#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// ---- The event in which victories earn points: HuntOrders.cpp ----

// `open` has the dates of the present hunt, or 0 if there is none
void UpdateHunt(BaseChange& base, const HuntTime& open);
void UpdateHunt(BaseChange& base, const MapPlan& plan);  // a hunt lasts while its sector is open
void EarnPoints(BaseChange& base, std::string_view enemy, std::string_view battleId);
std::string HuntLines(const BaseChange& base);  // for a client that has just signed in

}  // namespace qd::server
