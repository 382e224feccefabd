#pragma once
#include "Game/Doors/ContextButton.h"

namespace qd {

class Context;

// Returns what the player should begin next at a building or fleet, such as "upgrade". Prefers what the present mission
// asks for. Empty if nothing can begin now.
std::string AdviceFor(const Context& target);
bool FollowsAdvice(ContextButton type, std::string_view advice);

}  // namespace qd
