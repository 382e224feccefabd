#pragma once
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// Players who often buy coins become regular customers. Work in their bases is a little faster.
// `Community/LoyaltyRanks.json` has the ranks of regular customers.
class LoyaltyRanks : public SocialService {
public:
    explicit LoyaltyRanks(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnConnected(Player& player) override;
    void CountCoinPurchase(Player& player, BaseChange& base);  // call this after the player has bought coins
private:
    struct Rank {
        std::string Key = {}, Name = {};
        int CoinPurchases = 0;
        // For kinds of work, the factor by which their duration is multiplied.
        std::vector<std::pair<std::string, float>> Faster = {};
    };
    void Load();
    void WriteRank(Player& player, BaseChange& base, BaseObject& ranks) const;
    std::vector<Rank> mRanks;
};

}  // namespace qd::server
