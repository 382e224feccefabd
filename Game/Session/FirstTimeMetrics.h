#pragma once
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class BaseGatewayConnection;

// Tells the metrics service about each player's first building, first ship and first battle against another player, and
// when they have played for a certain time. The server remembers what was reported. Main thread.
class FirstTimeMetrics : public Disposable {
    using Text = std::string_view;
public:
    explicit FirstTimeMetrics(BaseGatewayConnection& baseComms);
    void OnPersistentEvent(Tokens line);  // an event of the base, such as a finished building
    void OnBaseLoaded();                  // call it once the server's feature flags are known
private:
    static const LineTable<FirstTimeMetrics> EVENTS;
    void OnTrackingStatus(Text status);
    void TrackPlayedTime();
    void TrackFirstPVPBattle();
    void TrackFirstBuildingComplete();
    void TrackFirstShipComplete();

    WeakRef<BaseGatewayConnection> mBaseComms;
    RunningTimer mPlayedTime;
    // How many seconds the player has played in earlier sessions, once the server has sent this.
    std::optional<double> mPlayedSeconds;
    bool mIsBaseLoaded = false;
    bool mShouldTrackFirstPVPBattle = false, mShouldTrackFirstBuilding = false, mShouldTrackFirstShip = false;
};

}  // namespace qd
