#pragma once
#include <string>

namespace qd {

class Context;

// The side that has fired, which decides the colours of shots and beams.
enum class ShooterSide { OWN, ALLY, ENEMY };

// The name of the look of a weapon's shots or beams, which is in the weapon's definition. If it is empty, they are
// invisible. The looks for the player's own shots end in "_own", those for allies in "_ally".
std::string ShotVisualOf(const Context& weapon, ShooterSide side);

}  // namespace qd
