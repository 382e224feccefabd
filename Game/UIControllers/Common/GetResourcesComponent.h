#pragma once
#include <string_view>

namespace qd {

// The question whether the player wants the resources that the server offers for an order.
void LoadBulkBuyResources(std::string_view offerId);

}  // namespace qd
