#pragma once
#include "Game/Controllers/Meta/FleetTarget.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/ViewSnapshot.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Event/Process.h"
#include <set>

namespace qd {

class MetaConnections;

// Shows the player a fleet that belongs to no player. It looks on the shown map first, then on the map where such
// fleets are, and then asks the server. If there is none, a message says so. The root view owns this object, and
// `doors::Maps::LocateFleet` calls it. Main thread.
class FleetLocator : public Disposable {
    using Text = std::string_view;
public:
    explicit FleetLocator(MetaConnections& connections);
    void Dispose() override;
    // If `targetSector` is below 1, the fleet may be on any map.
    void LocateMissionFleet(const FleetTarget& target, int targetSector);
    // Shows the target of an activity on its map, and marks it as the player's target.
    void LocatePeakFleet(Text lookup);
    static void DisplayErrorIfFleetNotFound(const FleetTarget& target, bool isOnPlanet);
    static int SectorOfActivity(Text id);  // the sector where an activity takes place; 0: the player's home sector
    // Whether the server has found no such fleet a short while ago. Destroyed fleets take some time to come back.
    static bool IsGone(Text type);
private:
    void ShowFleet(int mapId, const FleetTarget& target);  // shows the fleet on that map, if the player may go there
    void FindOnShownMap();
    // asks the server for one fleet of this type; only one search runs at a time
    void LocateSpecificFleetFromType(Text type, Text tags);
    bool IsFinding() const;  // whether the server hasn't answered the search yet
    void GiveUpFinding();
    void OnFleetTemplateLoadedForFind(Text type);
    static bool CheckFleetOnCurrentView(const FleetTarget& target, int targetSector, bool isOnSector);
    void FocusOnFoundFleet(Tokens line, int mapId);
    void CallbackOnMetaResponseTimeout();
    void StopWaiting();
    void OnAck();
    const Ref<PendingOrder> mFinding = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    RunningTimer mWaitForMetaFindFleetResponse;  // runs from the moment at which the server has received the search
    FleetTarget mSought;                         // the fleet that the server is looking for now
    std::set<std::string> mGivenUp;              // the types of cancelled searches, whose answers may still arrive
    std::string mDescribed;  // the type to search for as soon as the server has sent the type's definition
    ViewSnapshot mViewAtRequest;
    int mAckNumber = 0;  // the number of the acknowledgement for the search
    FleetTarget mShown;  // the fleet to show once the map `mMapToShow` has loaded
    int mMapToShow = 0;
};

}  // namespace qd
