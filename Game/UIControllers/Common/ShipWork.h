#pragma once
#include <string>

namespace qd {

class BaseShipController;
class Context;

// Why the ship can't be refitted, recycled or upgraded to the next mark. Empty if it can.
std::string WhyNoWorkOn(const BaseShipController& ship);
// Opens the ship's fleet, where the player can repair it or call it back.
void ShowFleetOf(const BaseShipController& ship);

// Writes the ship's values as they would be with that hull and its present parts. Returns the path of a node that
// otherwise has the values of the hull's definition.
std::string WriteShipWithHull(const Context& ship, const std::string& hull);

}  // namespace qd
