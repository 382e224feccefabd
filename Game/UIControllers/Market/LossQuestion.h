#pragma once
#include "Game/Controllers/Base/Store/ItemMarketController.h"

namespace qd {

using MarketWishCall = CallWith<ItemMarketController::Wish>;

// Calls `goOn` at once if the player has room for all that they buy. Else they are asked first, as the rest would be
// lost. Call it again right before the order goes out: it asks once more if more would be lost by then.
void GoOnOrAskAboutLoss(ItemMarketController& market, ItemMarketController::Wish wish, Ref<MarketWishCall> goOn);

}  // namespace qd
