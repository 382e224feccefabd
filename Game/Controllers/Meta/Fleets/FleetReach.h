#pragma once
#include <string>

namespace qd {

class ProxyFleet;

// Decides whether one of the player's fleets can be sent to a place now. Menus, the star chart and lists all use these
// functions.
namespace FleetReach {
// How the fleet travels. Open gates also lead to sectors that forbid jumps. After a warp to another map, the fleet must
// wait before its next warp.
enum class By { GATES, JUMP, WARP };

int MapIdOf(const ProxyFleet& fleet);  // a fleet in the base counts as being on the base's planet
std::string WhyNoneIsChosen();
// Why the fleet takes no orders, as a text for the player. Empty if it takes orders.
std::string WhyNot(const ProxyFleet* fleet);
std::string WhyNotTo(const ProxyFleet* fleet, int mapId, By way = By::GATES);

// Whether the fleet's ships are allowed in the sector of an event. `list` is "allowedHulls" or "allowedFactions".
bool IsAllowed(std::string_view fleetId, int mapId, std::string_view list);
}  // namespace FleetReach

}  // namespace qd
