#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// The server's offer to sell what the player lacks for an order: "resCost" coins for "totalRes" resources. It goes on
// with the order once the offer is accepted.
class BuyBulkResourcesController : public BaseObjectController {
public:
    void AcceptPurchase(bool isAccepted);
};

}  // namespace qd
