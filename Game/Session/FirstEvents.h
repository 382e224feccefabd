#pragma once
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class BaseGatewayConnection;

// Tells the metrics service once for each player of their first building, ship and battle with somebody else, and that
// they have played for a while. The server remembers what was told, on whatever device. Main thread.
class FirstEvents : public Disposable {
    using Text = std::string_view;
public:
    explicit FirstEvents(BaseGatewayConnection& baseComms);
    void OnPersistentEvent(Tokens line);  // "vp,ID,TIME,|,SUBJECT,CODE,..."
    void OnBaseLoaded();                  // to be called once the server's feature flags are known
private:
    static const LineTable<FirstEvents> EVENTS;
    void OnTrackingStatus(Text status);
    void TrackPlayedTime();
    void TrackFirstPVPBattle();
    void TrackFirstBuildingComplete();
    void TrackFirstShipComplete();

    WeakRef<BaseGatewayConnection> mBaseComms;
    RunningTimer mPlayedTime;
    std::optional<double> mPlayedSeconds;  // as the server has told it; empty once it was used
    bool mIsBaseLoaded = false;
    bool mShouldTrackFirstPVPBattle = false, mShouldTrackFirstBuilding = false, mShouldTrackFirstShip = false;
};

}  // namespace qd
