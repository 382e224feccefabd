#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"
#include <map>
#include <set>
#include <string>

namespace qd {

class HUDNotificationItem;
class ProxyFleet;

// Shows a notice when one of the player's fleets fights on a map or in a campaign, and opens the battle if the player
// wants to see it. There is one object for each session.
class FleetBattles : public Disposable {
public:
    FleetBattles();
    void Update(float dt);
    static void Join(const ProxyFleet& fleet);
    // Opens the fleet's battle after `after` seconds, unless the player has already seen it.
    static void OpenLater(const ProxyFleet& fleet, double after);
    static bool CanJoin(const ProxyFleet& fleet);      // whether the fleet fights on a map or in a campaign
    static bool IsAnnounced(const ProxyFleet& fleet);  // whether the fleet's battle was announced but hasn't begun yet
    static void SetCanJoin(bool canJoin) { sCanJoin = canJoin; }  // the tutorial switches this off
private:
    void ResponseOnFleetBattle(ProxyFleet& fleet, bool begins);
    void FollowCampaign(ProxyFleet& fleet);
    void Tell(const ProxyFleet& fleet);
    void AskToJoin(const ProxyFleet& fleet);
    void StopTelling(const std::string& fleetId);
    void CloseNotice(const std::string& fleetId);
    void OnNoticeClick(const std::string& fleetId) { JoinById("ok", fleetId); }
    void JoinById(std::string_view button, const std::string& fleetId);
    std::map<std::string, WeakRef<HUDNotificationItem>> mNotices;  // by the id of the fleet
    std::set<std::string> mInCampaigns;  // fleets that fight in a campaign's battle, which isn't on any map
    static inline bool sCanJoin = true;
    static inline std::set<std::string> sIgnored;  // fleets whose battle the player has decided not to see
};

}  // namespace qd
