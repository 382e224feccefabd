#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The hangar: the player's fleets, their ships, repairs and launches.
struct FleetManagerInitData : DialogInitProperties {
    explicit FleetManagerInitData(std::string_view fleetId = {}) : FleetId(fleetId) {}
    std::string FleetId;                                // the one that is shown first; empty: the first of all
};

// Shows it where that is possible: there is a repair yard with power that isn't damaged, and nobody attacks the base. The player is told
// what is wrong with the yard.
void SpawnRepairYardAtFleet(std::string_view fleetId);
bool HasRepairYard();                                   // for buttons that lead there

}  // namespace qd
