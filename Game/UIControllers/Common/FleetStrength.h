#pragma once
#include "Game/Utils/Stats/FleetForce.h"
#include <string>

namespace qd {

class Context;
class ProxyFleet;

// Returns a text that compares two fleets, such as "A match for Vanguard." It is empty if the strength of one fleet
// isn't known.
std::string CompareWith(const ProxyFleet& own, const FleetForce& enemy);
bool IsUnwise(const ProxyFleet& own, const FleetForce& enemy);  // whether the player's fleet would probably lose
// The name of a sprite for an enemy's fleet.
std::string PictureOfFleet(const Context& fleet);

}  // namespace qd
