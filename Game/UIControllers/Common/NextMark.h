#pragma once
#include <string>

namespace qd {

class BaseShipController;
class Context;

// why nobody can refit the ship, recycle it or make the next mark of it; empty: they can
std::string WhyNoWorkOn(const BaseShipController& ship);

// What the ship can do with that hull in place of its own: it keeps its parts. Answers with a place that is like the
// hull's definition.
std::string WriteShipWithHull(const Context& ship, const std::string& hull);

}  // namespace qd
