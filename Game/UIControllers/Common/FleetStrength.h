#pragma once
#include "Game/Utils/Stats/FleetForce.h"
#include <string>

namespace qd {

class Context;
class ProxyFleet;

// Compares the strength of two fleets in a text, such as "A match for Vanguard." Empty if one of the strengths isn't
// known.
std::string CompareWith(const ProxyFleet& own, const FleetForce& enemy);
bool IsUnwise(const ProxyFleet& own, const FleetForce& enemy);  // whether the player's fleet would probably lose
// The name of a sprite for an enemy's fleet, taken from the first ship in its definition.
std::string PictureOfFleet(const Context& fleet);

}  // namespace qd
