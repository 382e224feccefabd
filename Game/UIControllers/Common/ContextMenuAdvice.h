#pragma once
#include "Game/Doors/ContextButton.h"

namespace qd {

class Context;

// The work that the player had best begin at a building or fleet, in the words of `BaseQueueAgent`: what the shown
// mission needs, or else what could be begun. Empty if there is none. Context menu and marker both use this, so that
// they advise the same.
std::string AdviceFor(const Context& target);
bool FollowsAdvice(ContextButton type, std::string_view advice);  // whether this button begins that work

}  // namespace qd
