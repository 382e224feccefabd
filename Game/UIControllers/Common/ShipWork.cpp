#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Doors/ShipDialogs.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// Says where the ship is, as the reason why it can't be moved now.
static std::string WhyNotMovable(const BaseShipController& ship) {
    const FleetStatus status = StatusNow(ShipTransfers::FleetOf(ship).Get());
    if (status == FleetStatus::FIGHTING) return std::string(WhyNotLaunch(status));
    const bool isOut = status == FleetStatus::AWAY || status == FleetStatus::DOCKING;
    return isOut ? "[/s.hull_token_away]" : "[/s.hull_token_busy]";
}

std::string WhyNoWorkOn(const BaseShipController& ship) {
    if (!ShipTransfers::CanMove(&ship)) return WhyNotMovable(ship);
    if (ship.Node().GetValueOrElse("health", 0.f) < 1)
        return ship.IsInFleet() ? "[/s.hull_token_damaged]" : "[/s.hull_token_damaged_free]";
    return "";
}

void ShowFleetOf(const BaseShipController& ship) {
    const Ref<BaseFleetController> fleet = ShipTransfers::FleetOf(ship);
    const std::string id = fleet ? fleet->Id() : "";
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    OpenDialog<FleetManagerInitData>(id);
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
