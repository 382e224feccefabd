#pragma once
#include "LocalServer/Social/Community.h"

namespace qd::server {

// Players can move their base to another sector, or near a friend. This is free every few days, and costs coins in
// between. The requests of the client are:
// - "qr": asks how long the player must wait for a move.
// - "prl": asks whether the player can move now.
// - "fpl": asks which planets of a list have room.
// - "rl": moves the base, either to any planet with room or near a certain player.
class BaseRelocation : public SocialService {
public:
    explicit BaseRelocation(Community& community) : SocialService(community, {"qr", "prl", "rl", "fpl"}) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    void OnConnected(Player& player) override;  // sends the price of a move
private:
    struct Rules {
        // milliseconds from a move until the next one is free, and until the next one can be bought
        int64_t FreeEvery = 0, PaidEvery = 0;
        int Coins = 0;
    };
    const Rules& GetRules();
    int SecondsUntil(const Player& player, int64_t every) const;
    void ListPlanets(Player& player, std::string_view planets);
    const char* Relocate(Player& player, const Words& words);  // null, or the reason why the base can't move
    Rules mRules;
};

}  // namespace qd::server
