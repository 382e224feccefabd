// What a fleet does now, and what keeps it from leaving the base. Hangar, tray, menus and lists all ask here. The
// server decides by the same rules.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

// In order of importance: if several apply, a fleet has the first of them.
enum class FleetStatus {
    // clang-format off
    GONE, AWAY, DOCKING, FIGHTING, EMPTY,
    IN_REPAIR, IN_FACTORY,          // one of its ships is
    TOO_HEAVY, DAMAGED, NOT_READY,  // NOT_READY: the server gives no reason
    YARD_UNPOWERED, YARD_DAMAGED,
    READY,
    // clang-format on
};
FleetStatus StatusOf(const BaseFleetController* fleet);
// the fleet is at home while the base is attacked, so nobody can give it orders
bool IsDefending(const BaseFleetController& fleet);
// the repair yard's: one of the last three; only a ready yard repairs fleets
FleetStatus StatusOfYard(const BaseController& base);
std::string_view WhyNotOut(FleetStatus status);  // the text for players that says what keeps the fleet at home

// All values on which the status depends, for texts and widgets that are bound to a fleet's node.
inline constexpr std::string_view FLEET_STATUS_BINDING =
    "[state][launch][mass][health]"
    "[slots.0.Id][slots.1.Id][slots.2.Id][slots.3.Id][slots.4.Id][slots.5.Id]"
    "[slots.0.isInFactory][slots.1.isInFactory][slots.2.isInFactory][slots.3.isInFactory][slots.4.isInFactory][slots.5.isInFactory]"
    "[/instances.base.RepairYard.maxFleetMass][/instances.base.RepairYard.powered][/instances.base.RepairYard.health][/dialog.baseInCombat]";

}  // namespace qd
