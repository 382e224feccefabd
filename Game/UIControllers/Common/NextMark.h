#pragma once
#include <string>

namespace qd {

class BaseShipController;
class Context;

// why nobody can refit the ship, recycle it or make the next mark of it; empty: they can
std::string WhyNoWorkOn(const BaseShipController& ship);

// Writes what the ship could do with that hull and its own parts. Returns the path of a node that is otherwise like the
// hull's definition.
std::string WriteShipWithHull(const Context& ship, const std::string& hull);

}  // namespace qd
