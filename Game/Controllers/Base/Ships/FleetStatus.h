// What a fleet does now, and what keeps it from leaving the base, by the same rules as on the server.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

// If several values apply to a fleet, its status is the first of them.
enum class FleetStatus {
    // clang-format off
    GONE, AWAY, DOCKING, FIGHTING, EMPTY,
    IN_REPAIR, IN_FACTORY,  // a ship of the fleet is in the repair yard, or in the ship factory
    TOO_HEAVY, DAMAGED, NOT_READY,  // NOT_READY: the server doesn't say why the fleet can't leave
    YARD_UNPOWERED, YARD_DAMAGED,
    READY,
    // clang-format on
};
FleetStatus StatusOf(const BaseFleetController* fleet);
// Whether the fleet is in the base during an attack. It can't get any orders then.
bool IsDefending(const BaseFleetController& fleet);
// The status of the repair yard: `YARD_UNPOWERED`, `YARD_DAMAGED` or `READY`. The yard only repairs fleets when it is
// `READY`.
FleetStatus RepairYardStatus(const BaseController& base);
std::string_view WhyNotLaunch(FleetStatus status);  // why the fleet can't leave the base, as a text for the player

// All values that the status depends on. Texts and widgets that show a fleet's status bind to these.
inline constexpr std::string_view FLEET_STATUS_BINDING =
    "[state][launch][mass][health]"
    "[slots.0.Id][slots.1.Id][slots.2.Id][slots.3.Id][slots.4.Id][slots.5.Id]"
    "[slots.0.isInFactory][slots.1.isInFactory][slots.2.isInFactory][slots.3.isInFactory][slots.4.isInFactory][slots.5.isInFactory]"
    "[/instances.base.RepairYard.maxFleetMass][/instances.base.RepairYard.powered][/instances.base.RepairYard.health][/dialog.baseInCombat]";

}  // namespace qd
