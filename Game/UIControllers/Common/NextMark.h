#pragma once
#include <string>

namespace qd {

class BaseShipController;

// to the next mark of its hull, if there is a kit for it; empty: it can be
std::string WhyNotUpgrade(const BaseShipController& ship);

}  // namespace qd
