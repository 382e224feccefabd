#pragma once
#include "Game/Controllers/Base/Store/BuyCoinsController.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What has come with a pack that the player has just taken, by types and amounts, and the way to it.
struct PackReceivedInitData : DialogInitProperties {
    explicit PackReceivedInitData(BuyCoinsController::Goods goods) : Goods(std::move(goods)) {}
    const BuyCoinsController::Goods Goods;
};

}  // namespace qd
