// What the player can do with a fleet or a ship now. Asking has no effects, so buttons may do it at any time.
#pragma once
#include <string>

namespace qd {

class BaseFleetController;
class BaseShipController;

struct FleetOrders {
    bool ShowsLaunch = false, CanLaunch = false;
    bool ShowsRepair = false, CanRepair = false;        // it can't while the yard repairs another one
    bool IsRepairing = false;                           // that can be ended at once, or given up
    bool ShowsRecall = false, CanRecall = false;
    static FleetOrders Of(const BaseFleetController& fleet);
};

std::string GetCarrierBoostName(const BaseFleetController& fleet);      // what its carrier does for the others; empty: nothing
void RepairFleet(const BaseFleetController& fleet);     // where resources are missing, the server offers them

struct ShipOrders {
    bool IsInFactory = false;                           // it is being built or refitted there: nothing else can be done
    bool CanMove = false;                               // between fleets, and out of them
    bool CanRefit = false, CanRecycle = false;
    static ShipOrders Of(const BaseShipController& ship);
};

}  // namespace qd
