#pragma once
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/ViewChangeDetector.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Event/Process.h"
#include <set>

namespace qd {

class MetaConnections;

// Finds a fleet that the computer controls, and shows it to the player. First, it looks on the shown map, then on the
// map where such fleets usually are. Then it asks the server. If there is no such fleet, a message says so. The root
// view owns this object, and `doors::Maps::LocateFleet` calls it. Main thread.
class FleetLocator : public Disposable {
    using Text = std::string_view;
public:
    explicit FleetLocator(MetaConnections& connections);
    void Dispose() override;
    // If `targetSector` is less than 1, the fleet may be on any map.
    void LocateMissionFleet(const FleetQuery& target, int targetSector);
    // Shows a fleet that counts for an event, and marks it as the player's target.
    void LocatePeakFleet(Text lookup);
    static void DisplayErrorIfFleetNotFound(const FleetQuery& target, bool isOnPlanet);
    static int SectorOfActivity(Text id);  // the sector where the activity takes place; 0: the player's home sector
    // Whether the server has recently found no fleet of this type. Destroyed fleets come back after some time.
    static bool WasNotFound(Text type);
private:
    // shows the fleet on that map, if the player may see the map
    void ShowFleet(int mapId, const FleetQuery& target);
    void FindOnShownMap();
    // Asks the server for a fleet of this type. Only one search runs at a time.
    void LocateSpecificFleetFromType(Text type, Text tags);
    bool IsSearching() const;
    void CancelSearch();
    void OnFleetTemplateLoadedForFind(Text type);
    static bool CheckFleetOnCurrentView(const FleetQuery& target, int targetSector, bool isOnSector);
    void FocusOnFoundFleet(Tokens line, int mapId);
    void CallbackOnMetaResponseTimeout();
    void StopWaiting();
    void OnAck();
    const Ref<PendingOrder> mSearch = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
    RunningTimer mWaitForMetaFindFleetResponse;  // starts when the server has received the search
    FleetQuery mSought;
    std::set<std::string> mCancelledSearches;  // the types of cancelled searches, which the server may still answer
    std::string mAwaitedType;  // the search waits for the definition of this type; empty: it doesn't wait
    ViewChangeDetector mViewAtRequest;
    // The number of a command that was sent after the search. Once the server has acknowledged it, the search has
    // arrived, too.
    int mAckNumber = 0;
    FleetQuery mShown;  // the fleet to show when the map `mMapToShow` has loaded
    int mMapToShow = 0;
};

}  // namespace qd
