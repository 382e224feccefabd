#pragma once
#include "Game/Utils/Stats/FleetForce.h"
#include <string>

namespace qd {

class Context;
class ProxyFleet;

// "A match for Vanguard." Empty where nobody knows.
std::string CompareWith(const ProxyFleet& own, const FleetForce& enemy);
bool IsUnwise(const ProxyFleet& own, const FleetForce& enemy);  // to attack it now
// A sprite: the first ship of an enemy's definition says what the fleet looks like.
std::string PictureOfFleet(const Context& fleet);

}  // namespace qd
