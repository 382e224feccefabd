#pragma once
#include "Game/Doors/ContextButton.h"

namespace qd {

class Context;

// What is best begun at a target, in the words of the queue agent: what the mission on the display wants, else what
// could be. Its menu and its marker ask here, so that both say the same. Empty: nothing.
std::string AdviceFor(const Context& target);
bool FollowsAdvice(ContextButton type, std::string_view advice);  // that button does it

}  // namespace qd
