#pragma once
#include "Game/UIControllers/Common/CostLine.h"
#include "Platform/Templates/WiredEvent.h"

namespace qd {

class BuyBulkResourcesController;

// While the player lacks resources for a cost, a button that buys them stands in place of the one that begins. The dialog says what is
// to be begun: its handler gives the order that may buy, such as `PurchaseResources`. The server then asks, and the order goes on.
class GetResourcesComponent : public ZelBehaviour {
    DESCRIBED(GetResourcesComponent, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<CostLine>, m_Cost);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Begin);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Buy);
    FIELD(WiredEvent, m_OnBuy);                         // without a handler nothing can be bought
    FIELD(bool, mCloseParentOnComplete) = true;
    METHOD(OnBuyResourcesButtonClicked);
    DESCRIBED_END
public:
    void OnBuyResourcesButtonClicked();
protected:
    void OnEnabled() override { Refresh(); }
    void OnFrame() override;
private:
    void Refresh() const;
    void OnBulkBuyResourcesCompleted(bool isBought);
    WeakRef<BuyBulkResourcesController> mBulkResourcesStore;
};

// The question whether the player wants the server's offer.
void LoadBulkBuyResources(std::string_view offerId);

}  // namespace qd
