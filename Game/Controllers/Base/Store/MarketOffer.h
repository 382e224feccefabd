#pragma once
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

class Context;

// How much the player has of a type: a resource, an item or anything else.
int HeldOf(const Context& type);
// What the offer holds, and what one of it costs.
PriceQuote QuoteOf(const Context& offer);
// Why the player can't buy `quantity` of the offer, as a text for the player. Empty if they can. If there are several
// reasons, it is the one that the player has to settle first. Missing coins are no reason, as the player can buy more.
std::string WhyNotBuy(const Context& offer, int quantity);
// How many the player can buy at once, which depends on their room and on the market's stock. At least 1.
int MostToBuy(const Context& offer);

// Writes an offer's name, description and picture. A pack has a name of its own. Any other offer has the name of its
// only item.
void WriteLook(Context& offer);
// Writes what `quantity` of the offer cost, and why the player can't buy them. Writes what the player has of each
// resource in the price to "/dialog.itemmarket.purse", for `Parts/CostLine`.
void WriteState(Context& offer, int quantity);
// Marks the resources that a category's offers cost: "isUsed" in "/dialog.itemmarket.purse.Ore". Beside it stands how
// much the player has.
void WritePurse(const Context* offers);

}  // namespace qd
