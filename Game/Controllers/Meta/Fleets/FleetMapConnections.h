#pragma once
#include "Game/Controllers/Meta/MetaConnections.h"

namespace qd {

class FleetManager;

// Keeps a connection to each map that has a fleet of the player, even if the screen shows something else. Links the
// fleets to their objects on these maps. The server may send a fleet's data from the base or from the map first. Main
// thread.
class FleetMapConnections : public Disposable {
public:
    explicit FleetMapConnections(FleetManager& fleets) : mFleets(fleets) {}
    void Update();
    void Dispose() override;
    void MarkChanged() { mHasChanged = true; }  // call it when the base or a map has sent something new about a fleet
private:
    bool Connect(int mapId);  // connects to a map; returns false if that isn't possible now
    FleetManager& mFleets;
    std::map<int, Ref<MetaConnectionHandle>> mMaps;
    bool mHasChanged = false;
};

}  // namespace qd
