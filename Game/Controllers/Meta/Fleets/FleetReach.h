#pragma once
#include <string>

namespace qd {

class ProxyFleet;

// Decides whether one of the player's fleets can be sent somewhere now. Menus, the star chart and lists all ask here.
namespace FleetReach {
// How the fleet travels. Open gates also lead to sectors that allow no jumps in or out. After a warp to another map the
// fleet has to wait before the next one.
enum class By { GATES, JUMP, WARP };

int MapIdOf(const ProxyFleet& fleet);  // a fleet at home counts as on its planet
std::string WhyNoneIsChosen();
// why the fleet takes no orders, as a text for the player; empty when it does
std::string WhyNot(const ProxyFleet* fleet);
std::string WhyNotTo(const ProxyFleet* fleet, int mapId, By way = By::GATES);

// Whether an event's sector takes the ships of the fleet. `list` is "allowedHulls" or "allowedFactions".
bool IsAllowed(std::string_view fleetId, int mapId, std::string_view list);
}  // namespace FleetReach

}  // namespace qd
