#pragma once
#include "Game/Controllers/Meta/FleetTarget.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/ViewSnapshot.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Event/Process.h"
#include <set>

namespace qd {

class MetaConnections;

// Leads the player to a fleet of the game: on the map that is shown, on the map where such fleets live, or where the
// server finds one. The player is told when there is none. The root view owns this object, and the door
// `doors::Maps::LocateFleet` leads here. Main thread.
class FleetLocator : public Disposable {
    using Text = std::string_view;
public:
    explicit FleetLocator(MetaConnections& connections);
    void Dispose() override;
    // `targetSector` below 1: wherever such fleets are
    void LocateMissionFleet(const FleetTarget& target, int targetSector);
    // leads to the target of an activity, and sets it as the player's target
    void LocatePeakFleet(Text lookup);
    static void DisplayErrorIfFleetNotFound(const FleetTarget& target, bool isOnPlanet);
    static int SectorOfActivity(Text id);  // the sector where an activity takes place; 0: the player's own
    // the server has found no such fleet a short while ago: beaten enemies take some time to come back
    static bool IsGone(Text type);
private:
    void ShowFleet(int mapId, const FleetTarget& target);  // on that map, if the player may go there
    void FindOnShownMap();
    void LocateSpecificFleetFromType(Text type, Text tags);  // asks the server, for one fleet at a time
    bool IsFinding() const;                                  // the server hasn't answered yet
    void GiveUpFinding();
    void OnFleetTemplateLoadedForFind(Text type);
    static bool CheckFleetOnCurrentView(const FleetTarget& target, int targetSector, bool isOnSector);
    void FocusOnFoundFleet(Tokens line, int mapId);
    void CallbackOnMetaResponseTimeout();
    void StopWaiting();
    void OnAck();
    const Ref<PendingOrder> mFinding = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    RunningTimer mWaitForMetaFindFleetResponse;  // runs once the server has received the search
    FleetTarget mSought;                         // what the server is asked for now
    std::set<std::string> mGivenUp;              // types of earlier searches, whose answers may still come
    std::string mDescribed;                      // the type to search for once the server has sent its definition
    ViewSnapshot mViewAtRequest;
    int mAckNumber = 0;  // of the acknowledgement that the server has received the search
    FleetTarget mShown;  // the fleet to show once the map `mMapToShow` is there
    int mMapToShow = 0;
};

}  // namespace qd
