#pragma once
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// Players who often buy coins become regular customers. Work in their bases is a little faster.
// `Community/RegularCustomers.json` has the ranks of regular customers.
class RegularCustomers : public SocialService {
public:
    explicit RegularCustomers(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnConnected(Player& player) override;
    void CountVisit(Player& player, BaseChange& base);  // call this after the player has bought coins
private:
    struct Rank {
        std::string Key = {}, Name = {};
        int Visits = 0;
        // For kinds of work, the factor by which their duration is multiplied.
        std::vector<std::pair<std::string, float>> Faster = {};
    };
    void Load();
    void WriteRank(Player& player, BaseChange& base, BaseObject& ranks) const;
    std::vector<Rank> mRanks;
};

}  // namespace qd::server
