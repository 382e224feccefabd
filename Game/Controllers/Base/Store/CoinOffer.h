#pragma once
#include "Platform/Base/JsonForward.h"
#include <string>

namespace qd {

class Context;

// Something that is sold for money in the coin store. The node at `Path` has what players see of it.
struct CoinOffer {
    // its id on the server, its node in the data tree, and its id on the platform
    std::string Id = {}, Path = {}, Sku = {};
    int GroupOrder = 0, Order = 0;
    int RemTime = -1;  // seconds until the offer ends; -1: it has no end of its own
    bool IsPriced = false;

    // Reads the offer, and leaves out items of which the player has enough. False: nothing is left to sell.
    bool Read(const Json& json, Context& node);
};

}  // namespace qd
