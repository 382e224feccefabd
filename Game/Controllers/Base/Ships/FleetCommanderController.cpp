#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"

namespace qd {

const LineTable<FleetCommanderController> FleetCommanderController::EVENTS(
    {
        {decltype(EVENTS)::On<&FleetCommanderController::Dispose>("d")},
    },
    2);
const PropertyTable<FleetCommanderController> FleetCommanderController::PROPERTIES{
    {decltype(PROPERTIES)::On<&FleetCommanderController::ShowFleet>("fleetid")},
};

void FleetCommanderController::Init() {
    BaseObjectController::Init();
    Node().SetItem("fleetid", 0);
    ShowFleet(0);
}

void FleetCommanderController::OnPropertySet(std::string_view name, const Value& value) {
    PROPERTIES.Dispatch(*this, name, value);
    BaseObjectController::OnPropertySet(name, value);
}

void FleetCommanderController::ShowFleet(int fleetId) const {
    Node().SetItem("fleet", fleetId < 1 ? ">!/static.emptyFleet" : ">!/instances.base." + ToText(fleetId));
}

void FleetCommanderController::AssignFleet(std::string_view fleetId) const {
    Comms()->AssignFleetCommander(Id(), fleetId);
}

}  // namespace qd
