#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// The server's offer to sell what the player lacks for an order: "resCost" coins for "totalRes" resources. Once the
// offer is accepted, the server carries out the order.
class BuyBulkResourcesController : public BaseObjectController {
public:
    void AcceptPurchase(bool isAccepted);
};

}  // namespace qd
