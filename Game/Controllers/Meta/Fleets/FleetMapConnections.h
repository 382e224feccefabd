#pragma once
#include "Game/Controllers/Meta/MetaConnections.h"

namespace qd {

class FleetManager;

// Keeps a connection to each map that has one of the player's fleets, whatever the screen shows, and links the fleets
// to their objects on these maps. The base and the maps may send a fleet in either order. Main thread.
class FleetMapConnections : public Disposable {
public:
    explicit FleetMapConnections(FleetManager& fleets) : mFleets(fleets) {}
    void Update();  // once a frame
    void Dispose() override;
    void MarkChanged() { mHasChanged = true; }  // called when the base or a map has sent something new about a fleet
private:
    bool Follow(int mapId);  // connects to a map; returns false if that isn't possible now
    FleetManager& mFleets;   // the owner of this object
    std::map<int, Ref<MetaConnectionHandle>> mMaps;
    bool mHasChanged = false;
};

}  // namespace qd
