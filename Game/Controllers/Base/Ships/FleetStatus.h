// What a fleet is up to, and so what keeps it at home: the one answer for hangar, tray, menu and lists. The server
// decides by the same rules.
#pragma once
#include <string_view>

namespace qd {

class BaseController;
class BaseFleetController;

// The first of them that holds. Asking has no effects.
enum class FleetStatus {
    // clang-format off
    GONE, AWAY, DOCKING, FIGHTING, EMPTY,
    IN_REPAIR, IN_FACTORY,          // one of its ships is
    TOO_HEAVY, DAMAGED, NOT_READY,  // the last: the server says so, for a reason of its own
    YARD_UNPOWERED, YARD_DAMAGED,
    READY,
    // clang-format on
};
FleetStatus StatusOf(const BaseFleetController* fleet);
bool IsDefending(const BaseFleetController& fleet);    // at home while the base is attacked: nobody gives it orders
FleetStatus StatusOfYard(const BaseController& base);  // one of the last three; a yard that isn't ready mends nobody
std::string_view WhyNotOut(FleetStatus status);        // what keeps it at home, in words

// All that it depends on, for what is bound to a fleet's place in the data tree.
inline constexpr std::string_view FLEET_STATUS_BINDING =
    "[state][launch][mass][health]"
    "[slots.0.Id][slots.1.Id][slots.2.Id][slots.3.Id][slots.4.Id][slots.5.Id]"
    "[slots.0.isInFactory][slots.1.isInFactory][slots.2.isInFactory][slots.3.isInFactory][slots.4.isInFactory][slots.5.isInFactory]"
    "[/instances.base.RepairYard.maxFleetMass][/instances.base.RepairYard.powered][/instances.base.RepairYard.health][/dialog.baseInCombat]";

}  // namespace qd
