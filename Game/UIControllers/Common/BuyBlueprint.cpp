#include "Game/UIControllers/Common/BuyBlueprint.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Blueprints.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(BuyBlueprint)

void BuyBlueprint::OnBuyBlueprintPiecesClick() {
    const Context* blueprint = Context::Root().Exists(FullContextPath());
    // -1: the server hasn't sent the price yet
    constexpr std::string_view PRICE = "instance.completeCost.Coins.cost";
    const int price = blueprint ? blueprint->GetValueOrElse(PRICE, -1) : -1;
    if (price < 0) return;
    if (BlueprintHelper::IsComplete(*blueprint)) return PriceQuote::ShowNothingBought(blueprint->Process("[name]"));
    UIManager::Inst().QueueDialog(&New<SpendConfirmInitData>(price,
        Call::Make<&BuyBlueprint::OnBuyBlueprintConfirm>(this, blueprint->GetValueOrElse("type", "")), &Object(),
        "blueprint_complete")
            ->For(*blueprint)
            .At(FullContextPath() + "." + std::string(PRICE)));
}

void BuyBlueprint::OnBuyBlueprintConfirm(std::string type) {
    const Context* blueprint = DefinitionOf(type);
    // the player may have completed the blueprint by an earlier order
    if (!blueprint || BlueprintHelper::IsComplete(*blueprint))
        return PriceQuote::ShowNothingBought(blueprint ? blueprint->Process("[name]") : "");
    BlueprintHelper::BuyBlueprint(*doors::RootView::Base(), type);
}

}  // namespace qd
