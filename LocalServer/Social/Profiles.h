#pragma once
#include "LocalServer/Social/Community.h"

namespace qd::server {

// Answers questions about human and computer players. A question lists the fields that the client wants:
//     gi clreq 12 pi playerName,allianceTag 1001,2005  →  gi resp 12 true  {"1001":{…},"2005":{…}}
// This class also tells clients who comes online or goes offline: gi notif status {"1001":{"status":"true"}}.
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
