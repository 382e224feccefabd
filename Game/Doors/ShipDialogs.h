#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// The ship factory. It shows the design of a new ship, or the refit of an existing one.
struct EditNewShipInitData : DialogInitProperties {
    std::string ShipType;  // the ship that is shown first; if it can't be built, another one is shown
};
struct RefitShipInitData : DialogInitProperties {
    explicit RefitShipInitData(std::string_view shipId) : ShipId(shipId) {}
    const std::string ShipId;
};

// Upgrades a ship to the next version of its hull. `SuccessCallback` is called when the new ship exists.
struct ShipUpgradeInitData : DialogInitProperties {
    explicit ShipUpgradeInitData(std::string_view shipId, Ref<Call> successCallback = nullptr)
        : ShipId(shipId), SuccessCallback(std::move(successCallback)) {}
    const std::string ShipId;
    const Ref<Call> SuccessCallback;
};
// Shows the versions of a hull, each compared with the given ship or hull.
struct HullVersionsInitData : DialogInitProperties {
    explicit HullVersionsInitData(std::string_view shipOrHull) : Path(shipOrHull) {}
    // The path of a ship, such as "/instances.base.50", or of a hull, such as "/objects.HullA". Only a ship can be
    // upgraded in the popup.
    const std::string Path;
};
// Asks which ship of a type gets the upgrade for which the player has a token.
struct HullTokenEquipInitData : DialogInitProperties {
    explicit HullTokenEquipInitData(std::string_view shipType) : ShipType(shipType) {}
    const std::string ShipType;
};

// The hangar: the player's fleets, their ships, repairs and launches.
struct FleetManagerInitData : DialogInitProperties {
    enum class Wish { NONE, ADD_SHIP };
    explicit FleetManagerInitData(std::string_view fleetId = {}, Wish wish = Wish::NONE, std::string_view ship = {})
        : FleetId(fleetId), Wanted(wish), ShipId(ship) {}
    const std::string FleetId;  // the fleet that is shown at first; empty: the first one in the list
    const Wish Wanted;
    const std::string ShipId;  // the ship that is added to the fleet; empty: the player chooses one
};

// Lets the player choose the commander of a fleet. Without a `fleetId`, it lists all commanders and the fleets that
// they could lead.
struct FleetCommanderInitData : DialogInitProperties {
    explicit FleetCommanderInitData(std::string_view fleetId = {}, std::string_view wanted = {})
        : FleetId(fleetId), Wanted(wanted) {}
    const std::string FleetId, Wanted;  // `Wanted` is the commander who is selected at first: "CMD_REB_01"
};
// Shows the abilities of a commander, such as "CMD_REB_01", whom the player may or may not have.
struct FleetCommanderInfoInitData : DialogInitProperties {
    explicit FleetCommanderInfoInitData(std::string_view type) : Type(type) {}
    const std::string Type;
    int64_t OfferedXP = 0;
    int LevelThen = 0;
};

}  // namespace qd
