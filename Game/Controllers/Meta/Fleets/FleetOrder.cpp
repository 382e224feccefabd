#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Maps.h"

namespace qd {

bool FleetOrder::GiveTo(const ProxyFleet& fleet) const {
    if (fleet.MapID() <= 0) return FleetLaunch::LaunchFleet(fleet.BaseFleet(), mLine);
    const Ref<MetaController> map = doors::Maps::Find(fleet.MapID());
    const auto isIt = [&](const MetaFleetController& other) { return other.IsOwnedByLocalPlayer() && ToText(other.FleetId()) == fleet.Id(); };
    const Ref<MetaFleetController> there = map ? map->FindObj<MetaFleetController>(isIt) : nullptr;
    if (!there) return false;
    there->Comms()->SendCommand(map->MapId(), there->Id(), mLine);
    return true;
}

}  // namespace qd
