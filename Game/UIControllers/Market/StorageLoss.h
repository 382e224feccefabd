#pragma once
#include "Game/Controllers/Base/Store/ItemMarketController.h"

namespace qd {

using MarketWishCall = CallWith<ItemMarketController::Wish>;

// Calls `goOn` if the player has room for everything that they want to buy. Otherwise asks first, since the rest would
// be lost. To be called again right before the order is sent: it asks again if more would be lost by then.
void ConfirmStorageLoss(ItemMarketController& market, ItemMarketController::Wish wish, Ref<MarketWishCall> goOn);

}  // namespace qd
