#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"
#include <string_view>

namespace qd {

class FleetManager;
class MetaFleetController;
class ProxyFleet;

// Lets the camera follow one of the player's fleets, also when the fleet warps to another map. Main thread.
class FleetFollow : public Disposable {
public:
    explicit FleetFollow(FleetManager& fleets);
    void Follow(ProxyFleet* fleet);  // null: the camera follows no fleet
    void Stop() { Follow(nullptr); }
    ProxyFleet* Followed() const { return mFleet.Hold().Get(); }
    void Locate(std::string_view fleetId);  // shows the fleet on its map, or in the hangar
    void OnMetaFleetChanged(const ProxyFleet& fleet);
private:
    void Show();
    void ResponseOnViewSwitch();
    FleetManager& mFleets;  // the owner of this object
    WeakRef<ProxyFleet> mFleet;
    WeakRef<MetaFleetController> mThere;  // the fleet's object on the map where it was seen last
};

}  // namespace qd
