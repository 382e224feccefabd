#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"
#include <map>
#include <set>
#include <string>

namespace qd {

class HUDNotificationItem;
class ProxyFleet;

// Tells the player that one of their fleets fights on a map or in a campaign, and opens that battle if the player wants
// to see it. There is one for each session.
class FleetBattles : public Disposable {
public:
    FleetBattles();
    void Update(float dt);
    static void Join(const ProxyFleet& fleet);  // opens the fleet's battle; does nothing if it doesn't fight
    // Opens the fleet's battle after this number of seconds, unless the player has already seen it.
    static void LeadThere(const ProxyFleet& fleet, double after);
    static bool CanJoin(const ProxyFleet& fleet);      // whether the fleet fights on a map or in a campaign
    static bool IsAnnounced(const ProxyFleet& fleet);  // whether its battle is announced, but can't be seen yet
    static void SetCanJoin(bool canJoin) { sCanJoin = canJoin; }  // the tutorial switches it off
private:
    void ResponseOnFleetBattle(ProxyFleet& fleet, bool begins);
    void FollowCampaign(ProxyFleet& fleet);
    void Tell(const ProxyFleet& fleet);
    void AskToJoin(const ProxyFleet& fleet);
    void StopTelling(const std::string& fleetId);
    void CloseNotice(const std::string& fleetId);
    void OnNoticeClick(const std::string& fleetId) { JoinById("ok", fleetId); }
    void JoinById(std::string_view button, const std::string& fleetId);
    std::map<std::string, WeakRef<HUDNotificationItem>> mNotices;  // by the fleet's id
    std::set<std::string> mInCampaigns;  // fleets that fight in a campaign's battle, which no map knows of
    static inline bool sCanJoin = true;
    static inline std::set<std::string> sIgnored;  // fleets whose battle the player didn't want to see
};

}  // namespace qd
