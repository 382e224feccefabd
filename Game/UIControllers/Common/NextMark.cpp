#include "Game/UIControllers/Common/NextMark.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/ShipMoves.h"

namespace qd {

std::string WhyNotUpgrade(const BaseShipController& ship) {
    if (!ShipMoves::CanMove(&ship)) return "[/s.hull_token_away]";
    if (ship.Node().GetValueOrElse("health", 0.f) < 1) return "[/s.hull_token_damaged]";
    return "";
}

}  // namespace qd
