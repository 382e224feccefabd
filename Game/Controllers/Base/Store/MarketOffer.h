#pragma once
#include "Game/Utils/Prices/Deal.h"

namespace qd {

class Context;

// How much the player has of a type, whatever it is.
int HeldOf(const Context& type);
// What one of it is, and costs.
Deal DealOf(const Context& offer);
// Whether the player can have so many of something that the market sells, and if not, why not: a text for players. The
// order of the reasons is that in which they can be mended. Missing coins are no reason: there are more to be had.
std::string WhyNotBuy(const Context& offer, int quantity);
// How many of it there is room and stock for, 1 at least.
int MostToBuy(const Context& offer);

// What texts show of an offer. A pack has a name of its own, all else that of what is in it.
void WriteLook(Context& offer);
// What so many cost, and why they can't be had. What the player has of each thing that is asked for stands in
// "/dialog.itemmarket.purse", for `Parts/CostLine`.
void WriteState(Context& offer, int quantity);
// Which part of the purse a category is paid from: "isUsed" in "/dialog.itemmarket.purse.Ore", beside what the player
// has.
void WritePurse(const Context* offers);

}  // namespace qd
