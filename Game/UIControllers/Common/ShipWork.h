#pragma once
#include <string>

namespace qd {

class BaseShipController;
class Context;

// The reason why the ship can't be refitted, recycled or upgraded to the next version, or empty if it can.
std::string WhyNoWorkOn(const BaseShipController& ship);
// Opens the dialog in which the player can repair the ship's fleet or call it back.
void ShowFleetOf(const BaseShipController& ship);

// Computes the health, mass and speed that the ship would have with another hull and its present parts. Writes them to
// the data tree and returns their path.
std::string WriteShipWithHull(const Context& ship, const std::string& hull);

}  // namespace qd
