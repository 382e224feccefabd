#pragma once
#include "Game/Controllers/Meta/MetaConnections.h"

namespace qd {

class FleetManager;

// Stays connected to each map on which one of the player's fleets is, whatever is on the screen, and links the fleets
// to their objects there. The base and the maps may tell of a fleet in either order. Main thread.
class FleetMaps : public Disposable {
public:
    explicit FleetMaps(FleetManager& fleets) : mFleets(fleets) {}
    void Update();  // once a frame
    void Dispose() override;
    void LookAgain() { mHasChanged = true; }  // called when the base or a map has news of a fleet
private:
    bool Follow(int mapId);  // false if the map can't be followed now
    FleetManager& mFleets;   // the owner of this object
    std::map<int, Ref<MetaConnectionHandle>> mMaps;
    bool mHasChanged = false;
};

}  // namespace qd
