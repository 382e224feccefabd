#pragma once
#include "Game/Controllers/Base/Store/ItemMarketController.h"

namespace qd {

using WantedOfferCall = CallWith<ItemMarketController::WantedOffer>;

// Calls `goOn` if the player's storage has room for everything that they want to buy. Otherwise a part would be lost,
// so the player is asked first. Call this again right before the order is sent. If more would be lost by then, the
// player is asked again.
void ConfirmStorageLoss(
    ItemMarketController& market, ItemMarketController::WantedOffer wanted, Ref<WantedOfferCall> goOn);

}  // namespace qd
