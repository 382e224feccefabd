#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Lets the player choose a ship for a place in a fleet.
struct ShipSelectorInitData : DialogInitProperties {
    ShipSelectorInitData(std::string_view fleetId, int slot, std::string_view ship = {})
        : FleetId(fleetId), Slot(slot), ShipId(ship) {}
    const std::string FleetId;
    const int Slot;
    const std::string ShipId;  // the ship that is selected at first, or empty
};

struct FleetFormationInitData : DialogInitProperties {
    explicit FleetFormationInitData(std::string_view fleetId) : FleetId(fleetId) {}
    const std::string FleetId;
};

struct FleetCommanderSelectFleetInitData : DialogInitProperties {
    explicit FleetCommanderSelectFleetInitData(std::string_view commanderId) : CommanderId(commanderId) {}
    const std::string CommanderId;
};
// Shows the bonuses that the ships of a fleet give each other. A popup lists the ships and parts that count for a
// bonus.
struct FleetBonusesDialogInitData : DialogInitProperties {
    std::string ContextPath = "/dialog.StackingBonuses";
};
struct FleetBonusInfoPopupInitData : DialogInitProperties {
    explicit FleetBonusInfoPopupInitData(std::string_view path) : ContextPath(path) {}
    const std::string ContextPath;
};

}  // namespace qd
