#pragma once
#include "Game/Doors/ContextButton.h"

namespace qd {

class Context;

// What the player had best begin at a building or fleet, in the words of `BaseQueueAgent`: what the shown mission
// needs, else what could be begun. The context menu and the marker ask here, so that both say the same. Empty: nothing.
std::string AdviceFor(const Context& target);
bool FollowsAdvice(ContextButton type, std::string_view advice);  // that button does it

}  // namespace qd
