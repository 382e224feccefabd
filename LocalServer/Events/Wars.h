#pragma once
#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Events/PlacePrizes.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// The war of the player's alliance with the Toll Office, from its declaration until its prizes can't be taken any more.
// What both sides bring is counted by `AllianceScores`, who brings how much is told by `Leaderboards`; here are the
// object that shows it in the player's base, and the prizes.
class Wars : public SocialService {
public:
    explicit Wars(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnDeed(Player& player, const Deed& deed) override;
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
    void TellPoints(Player& player);  // of both sides and their own, if they have changed
private:
    struct Prize {
        std::string Type = {};
        int PerClaim = 1, Cost = 0, Most = 1;
    };
    struct Tier {
        int Opens = 0;
        std::vector<Prize> Prizes = {};
    };

    void Load();                            // reads the rules when the first player comes
    EventDates DatesAt(int64_t now) const;  // of the war that is declared, on, or has its prizes open
    BaseObject* FindWar(Player& player) const { return player.Base.Find(mEvent); }
    // Begins and ends the war of this player, and tells what has changed.
    void Update(Player& player, BaseChange& base, int64_t now);
    void Describe(BaseObject& war, const EventDates& dates) const;
    void TellPoints(Player& player, BaseChange& base, BaseObject& war, int64_t now) const;
    void TellResults(const Player& player, BaseChange& base, BaseObject& war, int64_t now) const;
    void TellLock(const Player& player, BaseChange& base, const BaseObject& war) const;
    void UpdateClaimable(BaseChange& base, BaseObject& war) const;
    const char* TakeTierPrize(BaseChange& base, BaseObject& war, const Words& words) const;
    const char* Claim(BaseChange& base, BaseObject& war, const Words& words) const;

    std::string mEvent;
    int mBridge = 1;
    int64_t mDeclared = 0;  // milliseconds from the declaration to the begin
    std::vector<Tier> mTiers;
    PlacePrizes mPlaces;
};

}  // namespace qd::server
