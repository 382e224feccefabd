#pragma once
#include "Game/Doors/ContextButton.h"

namespace qd {

class Context;

// Returns what the player should begin next at a building or fleet, such as "upgrade". What the present mission asks
// for comes first. Empty if nothing can begin now. The context menu and the marker above a building both call this
// function, so that they give the same advice.
std::string AdviceFor(const Context& target);
bool FollowsAdvice(ContextButton type, std::string_view advice);

}  // namespace qd
