#pragma once
#include <string>

namespace qd {

class Context;

// Whether the player can have so many of something that the market sells, and if not, why not: a text for players. The
// order of the reasons is that in which they can be mended. A resource that coins can buy is no reason: the server
// offers it then.
std::string WhyNotBuy(const Context& offer, int quantity);
// How many of it there is room and stock for, 1 at least.
int MostToBuy(const Context& offer);

}  // namespace qd
