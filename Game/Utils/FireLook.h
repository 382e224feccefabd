#pragma once
#include <string>

namespace qd {

class Context;

// Whose fire it is, as its colours tell.
enum class FireSide { OWN, ALLY, ENEMY };

// How the shots or beams of a weapon look, as its definition names it; empty: nobody sees them. Own looks end in
// "_own", and each has one that ends in "_ally".
std::string FireLookOf(const Context& weapon, FireSide side);

}  // namespace qd
