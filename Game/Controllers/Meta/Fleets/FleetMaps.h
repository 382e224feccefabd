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
    void LookAgain() { mHasChanged = true; }  // base or map have told something new
private:
    bool Follow(int mapId);  // false: not now
    FleetManager& mFleets;   // which owns this
    std::map<int, Ref<MetaConnectionHandle>> mMaps;
    bool mHasChanged = false;
};

}  // namespace qd
