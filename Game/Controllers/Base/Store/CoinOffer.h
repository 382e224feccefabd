#pragma once
#include "Platform/Base/JsonForward.h"
#include <string>

namespace qd {

class Context;

// Something that is sold for money, as the coin store knows it. What players see of it is in the node at `Path`.
struct CoinOffer {
    // its id on the server, its node in the data tree, and its id on the platform
    std::string Id = {}, Path = {}, Sku = {};
    int GroupOrder = 0, Order = 0;
    int RemTime = -1;  // seconds until it ends; -1 without an end of its own
    bool IsPriced = false;

    // Leaves out what the player has enough of. False when nothing is left to sell.
    bool Read(const Json& json, Context& node);
};

}  // namespace qd
