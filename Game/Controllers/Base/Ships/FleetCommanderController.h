#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// A commander of fleets.
class FleetCommanderController : public BaseObjectController {
public:
    void Init() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(std::string_view name, const Value& value) override;
    // sends the order to the server; with the id "0", the commander leads no fleet any more
    void AssignFleet(std::string_view fleetId) const;
private:
    void ShowFleet(int fleetId) const;
    static const LineTable<FleetCommanderController> EVENTS;
    static const PropertyTable<FleetCommanderController> PROPERTIES;
};

}  // namespace qd
