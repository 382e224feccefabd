#pragma once
#include <string>

namespace qd {

class BaseShipController;

std::string WhyNotUpgrade(const BaseShipController& ship);              // to the next mark of its hull, if there is a kit for it; empty: it can be

}  // namespace qd
