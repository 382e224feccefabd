#pragma once
#include "Game/Controllers/Base/Store/ItemMarketController.h"

namespace qd {

// Buys at once. Whoever has no room for all of it is asked first, as the rest would be lost.
void BuyOrAskAboutLoss(const ItemMarketController& market, const Context& offer, int packs, Ref<Call> buy);

}  // namespace qd
