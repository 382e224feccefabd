#pragma once
#include "Game/Doors/ContextButton.h"

namespace qd {

class Context;

// The work that the player should begin at a building or fleet, as a name from `BaseQueueAgent`. Work for the present
// mission comes first, then any work that can begin now. Empty if there is none. The context menu and the marker above
// a building both call this function, so that they give the same advice.
std::string AdviceFor(const Context& target);
bool FollowsAdvice(ContextButton type, std::string_view advice);

}  // namespace qd
