#pragma once
#include "Game/Controllers/Meta/FleetTarget.h"
#include "Game/Controllers/Patience.h"
#include "Game/Controllers/ViewAsked.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Event/Process.h"
#include <set>

namespace qd {

class MetaConnections;

// Leads the player to a fleet of the game: on the map that is shown, on the one where such fleets live, or where the
// server knows one. When there is none they are told. A job of the root view; the door `doors::Maps::LocateFleet` leads
// here. Main thread.
class FleetLocator : public Disposable {
    using Text = std::string_view;
public:
    explicit FleetLocator(MetaConnections& connections);
    void Dispose() override;
    void LocateMissionFleet(const FleetTarget& target, int targetSector);  // below 1: wherever such fleets are
    // leads to the target of an activity, and sets it as the player's target
    void LocatePeakFleet(Text lookup);
    static void DisplayErrorIfFleetNotFound(const FleetTarget& target, bool isOnPlanet);
    static int SectorOfActivity(Text id);  // the sector where an activity takes place; 0: the player's own
    static bool IsGone(Text type);         // the server has just found none: beaten enemies come back after a while
private:
    void ShowFleet(int mapId, const FleetTarget& target);  // on that map, if the player may go there
    void FindOnShownMap();
    void LocateSpecificFleetFromType(Text type, Text tags);  // the server is asked, for one at a time
    bool IsFinding() const;                                  // the server is asked
    void GiveUpFinding();
    void OnFleetTemplateLoadedForFind(Text type);
    static bool CheckFleetOnCurrentView(const FleetTarget& target, int targetSector, bool isOnSector);
    void FocusOnFoundFleet(Tokens line, int mapId);
    void CallbackOnMetaResponseTimeout();
    void StopWaiting();
    void OnReceipt();
    const Ref<Patience> mFinding = New<Patience>(Patience::From::ELSEWHERE);
    RunningTimer mWaitForMetaFindFleetResponse;  // once the server has been asked
    FleetTarget mSought;                         // while the server is asked
    std::set<std::string> mGivenUp;              // types sought before that, whose answers may still come
    std::string mDescribed;                      // the kind that is sought once the server has described it
    ViewAsked mAskedFrom;
    int mQuestion = 0;   // sent after the search: its receipt says that the search has arrived
    FleetTarget mShown;  // on the map `mMapToShow`, once that is there
    int mMapToShow = 0;
};

}  // namespace qd
