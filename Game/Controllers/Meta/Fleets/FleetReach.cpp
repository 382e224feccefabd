#include "Game/Controllers/Meta/Fleets/FleetReach.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"

namespace qd::FleetReach {

int MapIdOf(const ProxyFleet& fleet) { return fleet.MetaFleet() ? fleet.MapID() : doors::Maps::HomePlanet(); }

// Where the menu of somebody else says it, "it" would be them.
static std::string_view WhyNotOf(FleetStatus status) {
    switch (status) {
        case FleetStatus::DAMAGED: return "[/s.map_fleet_damaged]";
        case FleetStatus::IN_REPAIR: return "[/s.map_fleet_in_repair]";
        case FleetStatus::IN_FACTORY: return "[/s.map_fleet_in_factory]";
        case FleetStatus::TOO_HEAVY: return "[/s.map_fleet_overweight]";
        case FleetStatus::EMPTY: return "[/s.map_fleet_empty]";
        case FleetStatus::NOT_READY: return "[/s.map_fleet_waiting]";
        default: return WhyNotOut(status);
    }
}

std::string WhyNot(const ProxyFleet* fleet) {
    if (!fleet) return "[/s.map_no_fleet]";
    if (fleet->BaseFleet() && fleet->BaseFleet()->IsDocked()) {
        const FleetStatus status = StatusOf(fleet->BaseFleet());
        if (status == FleetStatus::READY) return "";
        const std::string_view why = WhyNotOf(status);
        if (why.empty()) return "[/s.map_fleet_busy]";
        // whoever shows it fills in the name: a player has chosen that
        Context::Scratch().SetPlainText("s0", fmt::format("[/{}.name]", fleet->FullContextStr()));
        return Context::Scratch().Process(why);
    }
    return fleet->IsAvailableForInteraction() ? "" : "[/s.map_fleet_busy]";
}

// Where a gate on the way is closed, nobody comes in.
std::string WhyNotTo(const ProxyFleet* fleet, int mapId) {
    std::string why = WhyNot(fleet);
    if (!why.empty() || MetaUtils::IsInSameSector(MapIdOf(*fleet), mapId)) return why;
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    if (!events) return "";
    if (const int bridge = events->MissingBridge(mapId)) {
        Context::Scratch().SetItem("i0", bridge);
        return Context::Scratch().Process("[/s.map_opens_with_bridge]");
    }
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const EventSector* sector = events->Find(mapId);
    if (sector && sector->Node().GetValueOrElse("requiresAlliance", 0) == 1 && relations && !relations->IsInAlliance())
        return "[/s.map_sector_alliance]";
    return events->CanWarp(MapIdOf(*fleet), mapId) ? "" : "[/s.map_sector_closed]";
}

}  // namespace qd::FleetReach
