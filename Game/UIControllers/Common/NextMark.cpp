#include "Game/UIControllers/Common/NextMark.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/ShipMoves.h"

namespace qd {

std::string WhyNotUpgrade(const BaseShipController& ship) {
    return !ShipMoves::CanMove(&ship)                   ? "[/s.hull_token_away]"
        : ship.Node().GetValueOrElse("health", 0.f) < 1 ? "[/s.hull_token_damaged]"
                                                        : "";
}

}  // namespace qd
