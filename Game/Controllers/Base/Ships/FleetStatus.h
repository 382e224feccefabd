// What a fleet does now, and what keeps it from leaving the base. All parts of the interface use these functions:
// hangar, tray, menus and lists. The server decides by the same rules.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

// The order is that of importance: if several values apply to a fleet, the first of them is its status.
enum class FleetStatus {
    // clang-format off
    GONE, AWAY, DOCKING, FIGHTING, EMPTY,
    IN_REPAIR, IN_FACTORY,  // one of the fleet's ships is in repair or in the factory
    TOO_HEAVY, DAMAGED, NOT_READY,  // NOT_READY: the server gives no reason
    YARD_UNPOWERED, YARD_DAMAGED,
    READY,
    // clang-format on
};
FleetStatus StatusOf(const BaseFleetController* fleet);
// Whether the fleet is in the base while the base is attacked. It can't be given orders then.
bool IsDefending(const BaseFleetController& fleet);
// The status of the repair yard: `YARD_UNPOWERED`, `YARD_DAMAGED` or `READY`. Only a ready yard repairs fleets.
FleetStatus StatusOfYard(const BaseController& base);
std::string_view WhyNotOut(FleetStatus status);  // the reason, as a text for the player, why the fleet can't leave

// All values on which the status depends, for texts and widgets that are bound to a fleet's node.
inline constexpr std::string_view FLEET_STATUS_BINDING =
    "[state][launch][mass][health]"
    "[slots.0.Id][slots.1.Id][slots.2.Id][slots.3.Id][slots.4.Id][slots.5.Id]"
    "[slots.0.isInFactory][slots.1.isInFactory][slots.2.isInFactory][slots.3.isInFactory][slots.4.isInFactory][slots.5.isInFactory]"
    "[/instances.base.RepairYard.maxFleetMass][/instances.base.RepairYard.powered][/instances.base.RepairYard.health][/dialog.baseInCombat]";

}  // namespace qd
