#pragma once
#include "Game/Controllers/Base/Store/BuyCoinsController.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens a list of what the player has got from a pack. A button opens the inventory, where the player can use these
// items.
struct PackReceivedInitData : DialogInitProperties {
    explicit PackReceivedInitData(BuyCoinsController::PurchasedPack goods) : Goods(std::move(goods)) {}
    const BuyCoinsController::PurchasedPack Goods;
};

}  // namespace qd
