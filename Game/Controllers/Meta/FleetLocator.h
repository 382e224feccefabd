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
    // the target of an activity, which then is what the player looks for
    void LocatePeakFleet(Text lookup);
    static void DisplayErrorIfFleetNotFound(const FleetTarget& target, bool isOnPlanet);
    static int SectorOfActivity(Text id);  // some have one of their own, or are one; 0: it is at home
    static bool IsGone(Text type);         // the server has just found no such enemy: whoever was beaten takes a while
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
    std::set<std::string> mGivenUp;              // kinds before that, whose answers may still come
    std::string mDescribed;                      // the kind that is sought once the server has described it
    ViewAsked mAskedFrom;
    int mQuestion = 0;   // behind that: its receipt
    FleetTarget mShown;  // on the map `mMapToShow`, once that is there
    int mMapToShow = 0;
};

}  // namespace qd
