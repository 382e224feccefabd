#pragma once
#include "LocalServer/Social/Community.h"

namespace qd::server {

// Answers questions about human and computer players, and tells clients who comes online or goes offline. A question
// lists the ids of the players and the fields that the client wants to know.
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
