#pragma once
#include <string>

namespace qd {

class Context;

// Who has fired: the shots and beams of each side have their own colours.
enum class FireSide { OWN, ALLY, ENEMY };

// The name of the look that a weapon's definition gives its shots or beams; empty: they are invisible. Looks for the
// player's own fire end in "_own", those for allies in "_ally".
std::string FireLookOf(const Context& weapon, FireSide side);

}  // namespace qd
