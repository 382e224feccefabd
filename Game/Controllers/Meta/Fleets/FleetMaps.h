#pragma once
#include "Game/Controllers/Meta/MetaConnections.h"

namespace qd {

class FleetManager;

// Follows each map on which one of the player's fleets is, whatever is on the screen, and joins the fleets with their
// objects there. Which object that is follows from what base and maps say, in whatever order they do. Main thread.
class FleetMaps : public Disposable {
public:
    explicit FleetMaps(FleetManager& fleets) : mFleets(fleets) {}
    void Update();  // once a frame
    void Dispose() override;
    void LookAgain() { mHasChanged = true; }  // something was told
private:
    bool Follow(int mapId);  // false: not now
    FleetManager& mFleets;   // which owns this
    std::map<int, Ref<MetaConnectionHandle>> mMaps;
    bool mHasChanged = false;
};

}  // namespace qd
