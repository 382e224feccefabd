#pragma once
#include <string>

namespace qd {

class ProxyFleet;

// Whether one of the player's fleets can be sent somewhere now: the one answer for menus, the star chart and lists.
namespace FleetReach {
// How the fleet travels. Open gates also lead to sectors that allow no jumps in or out. After a warp to another map the
// fleet has to wait before the next one.
enum class By { GATES, JUMP, WARP };

int MapIdOf(const ProxyFleet& fleet);  // one at home counts as on its planet
std::string WhyNoneIsChosen();
std::string WhyNot(const ProxyFleet* fleet);  // a text for the player; empty when it takes orders
std::string WhyNotTo(const ProxyFleet* fleet, int mapId, By way = By::GATES);

// The lists of ships that an event's sector takes: "allowedHulls" and "allowedFactions".
bool IsAllowed(std::string_view fleetId, int mapId, std::string_view list);
}  // namespace FleetReach

}  // namespace qd
