#pragma once
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// The ranking of the players in an event that has no leaderboard of its own. When a client asks for the event's prizes,
// it also gets the first three places and the player's own place. The points of computer players depend only on the
// date.
class EventRanking : public SocialService {
public:
    explicit EventRanking(Community& community) : SocialService(community, {}) {}
    static constexpr std::string_view BOARD = "PC_";
    struct Row {
        int Who = 0, Points = 0;
    };
    std::vector<Row> Ranked(std::string_view event, const Player& player);  // empty if the event has no ranking
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& order) override;
private:
    struct Rules {
        std::string Name = {}, Event = {};  // the event's name in the calendar, and the type of its object in a base
        std::string Points = {};            // the key of the player's points in the event's object
        int Best = 0;                       // the points of the best computer player at the end of the event
    };
    const Rules* Find(std::string_view event);
    std::vector<Row> Rank(const Rules& rules, const Player& player, int64_t now) const;
    std::vector<Rules> mRules;
};

}  // namespace qd::server
