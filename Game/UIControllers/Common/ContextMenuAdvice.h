#pragma once
#include "Game/Doors/ContextButton.h"

namespace qd {

class Context;

// The work that the player should begin at a building or fleet, in the words of `BaseQueueAgent`. It is what the shown
// mission needs, or else any work that can be begun. Empty if there is none. The context menu and the marker above a
// building both use this function, so that they give the same advice.
std::string AdviceFor(const Context& target);
bool FollowsAdvice(ContextButton type, std::string_view advice);  // whether this button begins the advised work

}  // namespace qd
