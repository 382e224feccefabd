#pragma once
#include "Game/Utils/Prices/PriceQuote.h"

namespace qd {

class Context;

// How much the player has of a resource, an item or anything else. `type` is its definition.
int CountOwned(const Context& type);
// What the player gets for buying the offer once, and the price for this.
PriceQuote QuoteOf(const Context& offer);
// Why the player can't buy `quantity` of the offer, as a text for the player; empty: they can. Missing coins are no
// reason, as the player can buy more coins.
std::string WhyNotBuy(const Context& offer, int quantity);
// How many the player can buy at once. The player's storage and the market's stock limit this. At least 1.
int MostToBuy(const Context& offer);

// Writes the offer's name, description and picture.
void WriteLook(Context& offer);
// Writes into the offer what `quantity` of it costs, and why the player can't buy that many.
void WriteState(Context& offer, int quantity);
// Writes how much the player has of each resource, and whether any of these offers costs this resource.
void WriteBalance(const Context* offers);

}  // namespace qd
