// What the player can do with a fleet or a ship now. These functions only read data, so they can be called at any time.
#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Base/Object.h"
#include <string>

namespace qd {

class BaseFleetController;
class BaseShipController;
class ModuleController;
struct Order;

struct FleetOrders {
    DESCRIBED_RECORD(FleetOrders)
    FIELD(bool, CanLaunch) = false;
    FIELD(bool, ShowsRepair) = false;
    FIELD(bool, CanRepair) = false;    // false while the repair yard has other work
    FIELD(bool, IsRepairing) = false;  // the player can cancel the repair or finish it at once
    FIELD(bool, IsAway) = false;
    FIELD(bool, CanRecall) = false;  // false while the fleet fights or is already returning
    DESCRIBED_END
    static FleetOrders Of(const BaseFleetController& fleet);
};

// The reason why the repair yard can't repair fleets now, or empty if it can.
std::string_view WhyNoRepair();
// The reason why the player can't launch the fleet or, if it is away, can't call it back. Empty if they can.
std::string_view WhyNoOrder(const BaseFleetController& fleet);
// The name of the boost that the carrier in the fleet gives to the other ships, or empty.
std::string GetCarrierBoostName(const BaseFleetController& fleet);
Order RepairOrder(const BaseFleetController& fleet, bool isPossible);

struct ShipOrders {
    DESCRIBED_RECORD(ShipOrders)
    FIELD(bool, IsThere) = false;
    // the ship is being built or refitted, so nothing else can be done with it
    FIELD(bool, IsInFactory) = false;
    FIELD(bool, CanMove) = false;  // the player can move the ship to another fleet, or remove it from its fleet
    FIELD(bool, CanRefit) = false;
    FIELD(bool, CanRecycle) = false;
    DESCRIBED_END
    static ShipOrders Of(const BaseShipController& ship);
};
// The reason why the factory can't refit this ship now. Empty if it can, or if the ship itself can't be refitted.
std::string_view WhyNoRefit(const BaseShipController* ship);

}  // namespace qd
