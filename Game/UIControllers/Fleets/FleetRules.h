// What the player can do with a fleet or a ship now. Asking has no effects, so buttons may do it at any time.
#pragma once
#include "Platform/Base/Object.h"
#include <string>

namespace qd {

class BaseFleetController;
class BaseShipController;
class ModuleController;
struct Order;

Ref<ModuleController> ModuleInBase(std::string_view tag);               // the main one of its kind; null when there is none

struct FleetOrders {
    bool CanLaunch = false;
    bool ShowsRepair = false, CanRepair = false;        // it can't while the yard repairs another one
    bool IsRepairing = false;                           // that can be ended at once, or given up
    bool CanRecall = false;
    static FleetOrders Of(const BaseFleetController& fleet);
};

std::string GetCarrierBoostName(const BaseFleetController& fleet);      // what its carrier does for the others; empty: nothing
Order RepairOrder(const BaseFleetController& fleet, bool isPossible);

struct ShipOrders {
    bool IsInFactory = false;                           // it is being built or refitted there: nothing else can be done
    bool CanMove = false;                               // between fleets, and out of them
    bool CanRefit = false, CanRecycle = false;
    static ShipOrders Of(const BaseShipController& ship);
};

}  // namespace qd
