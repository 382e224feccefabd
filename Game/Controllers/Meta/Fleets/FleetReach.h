#pragma once
#include <string>

namespace qd {

class ProxyFleet;

// Whether one of the player's fleets can be sent somewhere now: the one answer for menus, the star chart and lists.
namespace FleetReach {
// Who flies comes through open gates, also where nobody jumps in or out. Who warps to another map has to wait before
// the next time.
enum class By { GATES, JUMP, WARP };

int MapIdOf(const ProxyFleet& fleet);  // one at home counts as on its planet
std::string WhyNoneIsChosen();
std::string WhyNot(const ProxyFleet* fleet);  // a text for the player; empty when it takes orders
std::string WhyNotTo(const ProxyFleet* fleet, int mapId, By way = By::GATES);

// The lists of ships that an event's sector takes: "allowedHulls" and "allowedFactions".
bool IsAllowed(std::string_view fleetId, int mapId, std::string_view list);
}  // namespace FleetReach

}  // namespace qd
