#pragma once
#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Events/LeaderboardPrizes.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// The war between the player's alliance and the Toll Office, an alliance of computer players. It lasts from its
// declaration until the last day for claiming prizes. This class updates the war's object in the player's base and
// gives the prizes. `AllianceScores` counts the points of both sides, and `Leaderboards` ranks the players.
class Wars : public SocialService {
public:
    explicit Wars(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnPlayerAction(Player& player, const PlayerAction& action) override;
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
    void TellPoints(Player& player);
private:
    struct Prize {
        std::string Type = {};
        int PerClaim = 1, Cost = 0, Most = 1;
    };
    struct Tier {
        int Opens = 0;
        std::vector<Prize> Prizes = {};
    };

    void Load();  // reads the rules when the first player signs in
    // The dates of the war that has been declared, is on, or still has prizes to claim.
    EventDates DatesAt(int64_t now) const;
    BaseObject* FindWar(Player& player) const { return player.Base.Find(mEvent); }
    void Update(Player& player, BaseChange& base, int64_t now);
    void Describe(BaseObject& war, const EventDates& dates) const;
    void TellPoints(Player& player, BaseChange& base, BaseObject& war, int64_t now) const;
    void TellResults(const Player& player, BaseChange& base, BaseObject& war, int64_t now) const;
    void TellLock(const Player& player, BaseChange& base, const BaseObject& war) const;
    void UpdateClaimable(BaseChange& base, BaseObject& war) const;
    void GiveMissed(Player& player, BaseChange& base, BaseObject& war) const;
    const char* TakeTierPrize(BaseChange& base, BaseObject& war, const Words& words) const;
    const char* Claim(BaseChange& base, BaseObject& war, const Words& words) const;

    std::string mEvent;
    int mBridge = 1;
    int64_t mDeclared = 0;  // milliseconds from the declaration to the start of the war
    std::vector<Tier> mTiers;
    LeaderboardPrizes mPlaces;
};

}  // namespace qd::server
