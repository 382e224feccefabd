#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"
#include <string_view>

namespace qd {

class FleetManager;
class MetaFleetController;
class ProxyFleet;

// Lets the camera follow a fleet of the player, even when the fleet flies to another map. Main thread.
class FleetFollowCamera : public Disposable {
public:
    explicit FleetFollowCamera(FleetManager& fleets);
    void Follow(ProxyFleet* fleet);  // null: stops following
    void Stop() { Follow(nullptr); }
    ProxyFleet* Followed() const { return mFleet.Hold().Get(); }
    void Locate(std::string_view fleetId);  // shows the fleet on its map, or in the hangar if it is in the base
    void OnMetaFleetChanged(const ProxyFleet& fleet);
private:
    void Show();
    void ResponseOnViewSwitch();
    FleetManager& mFleets;
    WeakRef<ProxyFleet> mFleet;
    WeakRef<MetaFleetController> mMapFleet;  // the fleet's object on the last map where it was seen
};

}  // namespace qd
