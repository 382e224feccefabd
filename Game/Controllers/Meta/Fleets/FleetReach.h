#pragma once
#include <string>

namespace qd {

class ProxyFleet;

// Whether one of the player's fleets can be sent somewhere now: the one answer for menus, the star chart and lists.
namespace FleetReach {
int MapIdOf(const ProxyFleet& fleet);         // one at home counts as on its planet
std::string WhyNot(const ProxyFleet* fleet);  // a text for the player; empty when it takes orders
std::string WhyNotTo(const ProxyFleet* fleet, int mapId);
}  // namespace FleetReach

}  // namespace qd
