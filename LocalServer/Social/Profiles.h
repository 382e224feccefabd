#pragma once
#include "LocalServer/Social/Community.h"

namespace qd::server {

// Answers what clients want to know of players and captains by the names of fields:
//     gi clreq 12 pi playerName,allianceTag 1001,2005  →  gi resp 12 true  {"1001":{…},"2005":{…}}
// and tells who comes and goes: gi notif status {"1001":{"status":"true"}}.
class Profiles : public SocialService {
public:
    explicit Profiles(Community& community) : SocialService(community, {"gi"}) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    void OnConnected(Player& player) override { TellStatus(player, true); }
    void OnDisconnected(Player& player) override { TellStatus(player, false); }
private:
    void TellStatus(const Player& player, bool isOnline);
};

}  // namespace qd::server
