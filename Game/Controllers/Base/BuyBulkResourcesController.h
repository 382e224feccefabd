#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// The server's offer to sell the resources that the player lacks for an order. If the player accepts, the server
// carries out the order.
class BuyBulkResourcesController : public BaseObjectController {
public:
    void AcceptPurchase(bool isAccepted);
};

}  // namespace qd
