#pragma once
#include "LocalServer/BaseChange.h"
#include "LocalServer/Battles.h"

namespace qd::server {

// ---- What is fought over a base's fleets and buildings ----

std::vector<battle::Design> DesignsOf(const BaseChange& base, const BaseObject& fleet);
// Who is where once the battle is over. `own`: the player's fleet in it.
void ComeHome(BaseChange& base, const Fight& fight, const battle::Battle& battle, size_t own);

}  // namespace qd::server
