#pragma once
#include "Game/Controllers/Base/Store/BuyCoinsController.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the list of what the player has got from a pack, by types and amounts. A button leads to the items.
struct PackReceivedInitData : DialogInitProperties {
    explicit PackReceivedInitData(BuyCoinsController::Goods goods) : Goods(std::move(goods)) {}
    const BuyCoinsController::Goods Goods;
};

}  // namespace qd
