#include "Game/UIControllers/Common/NextMark.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/ShipMoves.h"

namespace qd {

std::string WhyNoWorkOn(const BaseShipController& ship) {
    if (!ShipMoves::CanMove(&ship)) return "[/s.hull_token_away]";
    if (ship.Node().GetValueOrElse("health", 0.f) < 1)
        return ship.IsInFleet() ? "[/s.hull_token_damaged]" : "[/s.hull_token_damaged_free]";
    return "";
}

std::string WriteShipWithHull(const Context& ship, const std::string& hull) {
    static constexpr std::pair<const char*, const char*> FIGURES[] = {
        {"health", "totalHealth"}, {"mass", "mass"}, {"speed", "speed"}};
    const std::string place = "/dialog.shipUpgrade.marks." + hull, type = "objects." + hull + ".";
    const Ref<Context> shown = Context::Root().Get(place);
    shown->SetItem("_inherits", ">/objects." + hull);
    for (const auto& [ofHull, ofShip] : FIGURES) {
        const float parts = ship.GetValueOrElse(ofShip, 0.f) - ship.GetValueOrElse(std::string("type.") + ofHull, 0.f);
        shown->SetItem(ofHull, ToInt(Context::Root().GetValueOrElse(type + ofHull, 0.f) + parts));
    }
    return place;
}

}  // namespace qd
