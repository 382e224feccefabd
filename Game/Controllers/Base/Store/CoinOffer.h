#pragma once
#include "Platform/Base/JsonForward.h"
#include <string>

namespace qd {

class Context;

// Something that is sold for money in the coin store.
struct CoinOffer {
    // The offer's id on the server, the path of its node in the data tree, and its id in the store that takes the
    // payment.
    std::string Id = {}, Path = {}, Sku = {};
    int GroupOrder = 0, Order = 0;
    int RemTime = -1;  // seconds until the offer ends; -1: it has no end of its own
    bool IsPriced = false;

    // Reads the offer, without items of which the player has enough. Returns false if there is nothing left to sell.
    bool Read(const Json& json, Context& node);
};

}  // namespace qd
