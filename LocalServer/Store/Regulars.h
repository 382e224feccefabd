#pragma once
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// A player who often gets coins for play money becomes a regular customer, whose work in the base goes a little faster.
// `Community/Regulars.json` has the ranks.
class Regulars : public SocialService {
public:
    explicit Regulars(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnConnected(Player& player) override;
    void CountVisit(Player& player, BaseChange& base);  // after the player has bought coins
private:
    struct Rank {
        std::string Key = {}, Name = {};
        int Visits = 0;
        // Kinds of work, and by which factor their time is multiplied.
        std::vector<std::pair<std::string, float>> Faster = {};
    };
    void Load();
    void WriteRank(Player& player, BaseChange& base, BaseObject& ranks) const;
    std::vector<Rank> mRanks;
};

}  // namespace qd::server
