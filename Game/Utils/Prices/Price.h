#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// How much of a resource something costs. `cost` has the amounts of all resources, such as "objects.GunB.cost" in the
// data tree. Objects that the player is still designing store them in another way, which this function also reads.
int64_t AmountOf(const Context& cost, std::string_view resource);
// Returns a price as a text, such as "400 Ore, 20 Radium". The time and the coins for finishing at once are left out.
std::string PriceInWords(const Context& cost);

// The present price of a definition or of a design, and whether the player can pay it.
struct Price {
    explicit Price(std::string_view item, std::string_view cost = "cost");  // `item` is a path such as "/objects.GunB"
    int Coins = -1;  // the price for finishing at once; -1 while the server is computing it
    bool HasResources = false, HasCoins = false;
    std::string Binding;  // the paths of all values on which the price depends, so that labels can be bound to them
};

}  // namespace qd
