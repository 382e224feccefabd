#pragma once
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

class Context;

// How much the player has of a type, be it a resource, an item or anything else.
int HeldOf(const Context& type);
// What the player gets for the price of one, and that price.
PriceQuote QuoteOf(const Context& offer);
// Why the player can't buy so many, as a text for players. Empty if they can. Of several reasons it names the one that
// the player has to settle first. Missing coins are no reason, as more can be bought.
std::string WhyNotBuy(const Context& offer, int quantity);
// How many the player can buy at once: they need the room, and the market the stock. At least 1.
int MostToBuy(const Context& offer);

// Writes an offer's name, description and picture. A pack has a name of its own, any other offer that of its content.
void WriteLook(Context& offer);
// Writes to the offer what so many cost, and why the player can't buy them. What they have of each thing that it costs
// is written to "/dialog.itemmarket.purse", for `Parts/CostLine`.
void WriteState(Context& offer, int quantity);
// Marks what a category's offers cost, such as ore: "isUsed" in "/dialog.itemmarket.purse.Ore", beside what the player
// has of it.
void WritePurse(const Context* offers);

}  // namespace qd
