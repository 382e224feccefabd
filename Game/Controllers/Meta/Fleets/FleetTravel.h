#pragma once
#include <string>

namespace qd {

class ProxyFleet;

// Whether a fleet of the player can be sent to a place now. Menus, the star chart and lists use these functions.
namespace FleetTravel {
// How the fleet travels: through gates, with a jump drive, or by a warp. Gates also lead to some sectors that can't be
// reached in another way. After a warp, the fleet has to wait before the next one.
enum class By { GATES, JUMP, WARP };

int MapIdOf(const ProxyFleet& fleet);  // for a fleet in the base, this is the base's planet
std::string WhyNoneIsSelected();
// Why the fleet takes no orders, as a text for the player; empty: it takes orders.
std::string WhyNot(const ProxyFleet* fleet);
std::string WhyNotTo(const ProxyFleet* fleet, int mapId, By way = By::GATES);

// Whether the sector of an event allows all the fleet's ships. `list` is "allowedHulls" or "allowedFactions".
bool IsAllowed(std::string_view fleetId, int mapId, std::string_view list);
}  // namespace FleetTravel

}  // namespace qd
