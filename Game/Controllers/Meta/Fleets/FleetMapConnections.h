#pragma once
#include "Game/Controllers/Meta/MetaConnections.h"

namespace qd {

class FleetManager;

// Keeps a connection to each map that has a fleet of the player, even if the screen shows something else. Links each
// fleet to its object on the map, whichever of the two the server sends first. Main thread.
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
