#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// A commander. "fleet" of the node is the fleet that the commander leads.
class FleetCommanderController : public BaseObjectController {
public:
    void Init() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(std::string_view name, const Value& value) override;
    void AssignFleet(std::string_view fleetId) const;  // sends the order; "0": no fleet
private:
    void ShowFleet(int fleetId) const;
    static const LineTable<FleetCommanderController> EVENTS;
    static const PropertyTable<FleetCommanderController> PROPERTIES;
};

}  // namespace qd
