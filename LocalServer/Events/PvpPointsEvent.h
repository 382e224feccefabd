#pragma once
#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Events/LeaderboardPrizes.h"
#include "LocalServer/Social/AllianceScores.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// An event of one day. A player gets points for victories over computer players, but only for a limited number of
// fights. At the end, there are prizes for places on the leaderboards.
class PvpPointsEvent : public SocialService {
public:
    using Share = AllianceScores::Share;
    explicit PvpPointsEvent(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnPlayerAction(Player& player, const PlayerAction& action) override;
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;

    std::vector<Share> Captains(int64_t now) const;   // human and computer players with their points, the best first
    std::vector<Share> Alliances(int64_t now) const;  // alliances with the points of their members, the best first
private:
    struct Rules {
        std::string Event = {};
        int Bridge = 1, Fleet = 0, Base = 0, FightsADay = 0;
        double PointsADay = 0;  // the average points that a computer player with two fights a day gets each day
        LeaderboardPrizes Places = {};
    };
    const Rules& GetRules() const;
    EventDates DatesAt(int64_t now) const;
    int PointsOf(const Player& player, int64_t now) const;
    int SideOf(const Player& player, int64_t now) const;  // the alliance for which the player's points count
    void Update(Player& player, BaseChange& base, int64_t now);
    void TellPoints(const Player& player, BaseChange& base, BaseObject& war) const;
    void TellResults(const Player& player, BaseChange& base, BaseObject& war, int64_t now) const;
    mutable Rules mRules;
};

}  // namespace qd::server
