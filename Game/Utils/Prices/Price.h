#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// How much of a resource something costs, from a place such as "objects.GunB.cost". Unsaved designs keep the amount one
// step further down: "Ore.cost" in place of "Ore".
int64_t AmountOf(const Context& cost, std::string_view resource);
// "400 Ore, 20 Radium", for questions. Without the time, and the coins that buy it.
std::string PriceInWords(const Context& cost);

// What a definition or a design costs now, and whether the player has that.
struct Price {
    explicit Price(std::string_view item, std::string_view cost = "cost");  // "/objects.GunB"
    int Coins = -1;  // the price for having it at once; -1 while the server computes it
    bool HasResources = false, HasCoins = false;
    std::string Binding;  // names all values on which this depends, to bind to
};

}  // namespace qd
