#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaFleetController.h"

namespace qd {

bool FleetOrder::GiveTo(ProxyFleet& fleet) const {
    const bool isGiven = TryGiveTo(fleet);
    if (isGiven) fleet.NoteOrder(*this);
    return isGiven;
}

bool FleetOrder::TryGiveTo(ProxyFleet& fleet) const {
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    if (there && !IsLaunch()) return SendTo(*there), true;
    if (there) return false;
    return IsRecall() ? fleet.CallBack() : fleet.Launch(*this);
}

void FleetOrder::SendTo(const MetaFleetController& fleet) const {
    const Ref<SectorGatewayConnection> comms = fleet.Comms();
    comms->RequestAck(fleet.MapId());
    comms->SendCommand(fleet.MapId(), fleet.Id(), mOnMap);
    comms->RequestAck(fleet.MapId());
}

}  // namespace qd
