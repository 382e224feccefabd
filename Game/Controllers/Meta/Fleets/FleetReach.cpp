#include "Game/Controllers/Meta/Fleets/FleetReach.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Maps.h"
#include "Game/Utils/MetaUtils.h"

namespace qd::FleetReach {

int MapIdOf(const ProxyFleet& fleet) { return fleet.MetaFleet() ? fleet.MapID() : doors::Maps::HomePlanet(); }

std::string WhyNot(const ProxyFleet* fleet) {
    if (!fleet) return "[/s.map_no_fleet]";
    if (fleet->BaseFleet() && fleet->BaseFleet()->IsDocked())
        return std::string(WhyNotOut(StatusOf(fleet->BaseFleet())));
    return fleet->IsAvailableForInteraction() ? "" : "[/s.map_fleet_busy]";
}

// Where a gate on the way is closed, nobody comes in.
std::string WhyNotTo(const ProxyFleet* fleet, int mapId) {
    std::string why = WhyNot(fleet);
    if (!why.empty() || MetaUtils::IsInSameSector(MapIdOf(*fleet), mapId)) return why;
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    return !events || events->CanWarp(MapIdOf(*fleet), mapId) ? "" : "[/s.map_sector_closed]";
}

}  // namespace qd::FleetReach
