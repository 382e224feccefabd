#include "Game/UIControllers/Common/BuyBlueprint.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Blueprints.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(BuyBlueprint)

int BuyBlueprint::Price() const { return BoundContext() ? BoundContext()->GetValueOrElse("instance.completeCost.Coins.cost", -1) : -1; }

void BuyBlueprint::UpdateValue(Context& context) {
    const bool isComplete = context.GetValueOrElse("cur", 0) >= 1 || context.GetValueOrElse("instance.curPieces", 0) >= context.GetValueOrElse("pieces", 1);
    m_Content->SetActive(TextAt(context, "tag") == "Blueprint" && !isComplete);
    const int price = Price();
    m_Buy->Object().SetActive(price >= 0);
    m_Narrow->SetActive(price >= 0);
    m_Wide->SetActive(price < 0);
    m_Buy->SetButtonEnabled(price >= 0 && price <= Context::Root().GetValueOrElse("instances.base.Coins.cur", 0));
}
void BuyBlueprint::OnBuyBlueprintPiecesClick() {
    const std::string type = BoundContext() ? TextAt(*BoundContext(), "type") : "";
    if (Price() >= 0 && !type.empty())
        UIManager::Inst().QueueDialog(New<SpendConfirmInitData>(Price(), Call::Make<&BuyBlueprint::OnBuyBlueprintConfirm>(this, type), &Object(), "blueprint_complete"));
}
void BuyBlueprint::OnBuyBlueprintConfirm(std::string type) { BlueprintHelper::BuyBlueprint(*doors::RootView::Base(), type); }

}  // namespace qd
