// What the player can do with a fleet or a ship now. These functions change nothing, so buttons may call them at any
// time.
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
    FIELD(bool, CanRepair) = false;    // false while the yard has other work
    FIELD(bool, IsRepairing) = false;  // the repair can be finished at once, or cancelled
    FIELD(bool, IsAway) = false;
    FIELD(bool, CanRecall) = false;  // false while the fleet fights, or is already returning
    DESCRIBED_END
    static FleetOrders Of(const BaseFleetController& fleet);
};

// The reason why the yard can't repair a fleet now. Empty if it can.
std::string_view WhyNoRepair();
// The reason why the fleet can't be launched or, if it is out, recalled. Empty if it can.
std::string_view WhyNoOrder(const BaseFleetController& fleet);
// The name of the boost that the fleet's carrier gives to the other ships, or empty.
std::string GetCarrierBoostName(const BaseFleetController& fleet);
Order RepairOrder(const BaseFleetController& fleet, bool isPossible);

struct ShipOrders {
    DESCRIBED_RECORD(ShipOrders)
    FIELD(bool, IsThere) = false;
    // the ship is being built or refitted there, so nothing else can be done with it
    FIELD(bool, IsInFactory) = false;
    FIELD(bool, CanMove) = false;  // the ship can be moved into another fleet, or out of its own
    FIELD(bool, CanRefit) = false;
    FIELD(bool, CanRecycle) = false;
    DESCRIBED_END
    static ShipOrders Of(const BaseShipController& ship);
};
// the reason why the factory can't refit a ship that could be refitted otherwise; empty if there is none
std::string_view WhyNoRefit(const BaseShipController* ship);

}  // namespace qd
