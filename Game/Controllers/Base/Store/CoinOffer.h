#pragma once
#include "Platform/Base/JsonForward.h"
#include <string>

namespace qd {

class Context;

// Something that is sold for money, as the coin store knows it. What players see of it is in the node at `Path`.
struct CoinOffer {
    // the server's, its place in the data tree, and the platform's
    std::string Id = {}, Path = {}, Sku = {};
    int GroupOrder = 0, Order = 0;
    int RemTime = -1;  // seconds; -1 without an end of its own
    bool IsPriced = false;

    // What the player has enough of is left out; false when nothing is left.
    bool Read(const Json& json, Context& node);
};

}  // namespace qd
