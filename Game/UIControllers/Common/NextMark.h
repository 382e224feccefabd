#pragma once
#include <string>

namespace qd {

class BaseShipController;
class Context;

// to the next mark of its hull, if there is a kit for it; empty: it can be
std::string WhyNotUpgrade(const BaseShipController& ship);

// What the ship can do with that hull in place of its own: it keeps its parts. Answers with a place that is like the
// hull's definition.
std::string WriteShipWithHull(const Context& ship, const std::string& hull);

}  // namespace qd
