#pragma once
#include "Game/Controllers/Base/Store/ItemMarketController.h"

namespace qd {

using MarketWishCall = CallWith<ItemMarketController::Wish>;

// Goes on at once. Whoever has no room for all of it is asked first, as the rest would be lost; and again right before
// it is bought, should that have become more while they were asked.
void GoOnOrAskAboutLoss(ItemMarketController& market, ItemMarketController::Wish wish, Ref<MarketWishCall> goOn);

}  // namespace qd
