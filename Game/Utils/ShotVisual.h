#pragma once
#include <string>

namespace qd {

class Context;

// The side that has fired, which decides the colours of shots and beams.
enum class ShooterSide { OWN, ALLY, ENEMY };

// Returns the name of the effect that shows a weapon's shots or beams. If it is empty, they are invisible. The names of
// effects for the player's own shots end in "_own", those for allies in "_ally".
std::string ShotVisualOf(const Context& weapon, ShooterSide side);

}  // namespace qd
