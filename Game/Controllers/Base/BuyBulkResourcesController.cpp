#include "Game/Controllers/Base/BuyBulkResourcesController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

void BuyBulkResourcesController::AcceptPurchase(bool isAccepted) {
    if (isAccepted) PendingOrder::Send("[/" + FullContextStr() + ".resCost]", [this] { Comms()->Accept(Id(), false); });
    else Comms()->Cancel(Id());
    if (const Ref<BaseController> base = Controller()) base->OnBulkPurchaseAccept.Raise(isAccepted);
}

}  // namespace qd
