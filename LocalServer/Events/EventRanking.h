#pragma once
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// Who has most points in an event that has no board of its own: "ranking.N" of its object, the first three and the
// player. Told whenever somebody looks at its prizes; captains earn theirs by the date. `Leaderboards` lists all of
// them by the name that is its "rankingBoard": "PC_EVT_THORNBACK".
class EventRanking : public SocialService {
public:
    explicit EventRanking(Community& community) : SocialService(community, {}) {}
    static constexpr std::string_view BOARD = "PC_";
    struct Row {
        int Who = 0, Points = 0;
    };
    std::vector<Row> Ranked(std::string_view event, const Player& player);  // none: it has no ranking
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& order) override;
private:
    struct Rules {
        std::string Name = {}, Event = {};  // in the calendar, and its definition
        std::string Points = {};            // where its object has the player's own
        int Best = 0;                       // what the best captain has in the end
    };
    const Rules* Find(std::string_view event);
    std::vector<Row> Rank(const Rules& rules, const Player& player, int64_t now) const;
    std::vector<Rules> mRules;
};

}  // namespace qd::server
