#pragma once
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

class Context;

// How much the player has of a resource, an item or anything else. `type` is its definition.
int CountOwned(const Context& type);
// What the offer holds, and the price of one.
PriceQuote QuoteOf(const Context& offer);
// Why the player can't buy `quantity` of the offer, as a text for the player; empty: they can. If there are several
// reasons, this is the one that the player has to settle first. Missing coins are no reason, as the player can buy more
// coins.
std::string WhyNotBuy(const Context& offer, int quantity);
// How many the player can buy at once. The player's storage and the market's stock limit this. At least 1.
int MostToBuy(const Context& offer);

// Writes the offer's name, description and picture. A pack has its own name. Any other offer has the name of its only
// item.
void WriteLook(Context& offer);
// Writes the price of `quantity`, and why the player can't buy them. Also writes how much the player has of each
// resource in the price. `Parts/CostLine` reads this from "/dialog.itemmarket.purse".
void WriteState(Context& offer, int quantity);
// Writes how much the player has of each resource, and whether any of these offers costs that resource.
void WriteBalance(const Context* offers);

}  // namespace qd
