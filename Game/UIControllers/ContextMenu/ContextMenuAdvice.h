#pragma once
#include "Game/Doors/ContextButton.h"

namespace qd {

class Context;

// What could be begun at a target for the mission that the display shows, in the words of the queue agent; else empty.
std::string MissionAdviceFor(const Context& target);
bool FollowsAdvice(ContextButton type, std::string_view advice);  // that button does it

}  // namespace qd
