#pragma once
#include <string_view>

namespace qd {

// Asks the player whether to buy the missing resources that the server offers for an order.
void LoadBulkBuyResources(std::string_view offerId);

}  // namespace qd
