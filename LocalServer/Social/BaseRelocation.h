#pragma once
#include "LocalServer/Social/Community.h"

namespace qd::server {

// Players can move their base to another sector, or near a friend. This is free every few days, and costs coins in
// between. Requests and their answers:
//     qr  →  v,0,sr,SECONDS_UNTIL_COINS,SECONDS_UNTIL_FREE,LOCKED,ALL_AT_HOME,0,MOVING
//     fpl 101,204  →  v,0,fpl,204: planets with room
//     prl  →  v,0,rlm,1;  rl, or rl PLAYER PLANET  →  mid,…; v,0,rlc,1
class BaseRelocation : public SocialService {
public:
    explicit BaseRelocation(Community& community) : SocialService(community, {"qr", "prl", "rl", "fpl"}) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    void OnConnected(Player& player) override;  // sends the price of a move
private:
    struct Rules {
        int64_t FreeEvery = 0, PaidEvery = 0;  // milliseconds between two moves
        int Coins = 0;
    };
    const Rules& GetRules();
    int SecondsUntil(const Player& player, int64_t every) const;
    void ListPlanets(Player& player, std::string_view planets);
    const char* Relocate(Player& player, const Words& words);  // null, or the reason why the base can't move
    Rules mRules;
};

}  // namespace qd::server
