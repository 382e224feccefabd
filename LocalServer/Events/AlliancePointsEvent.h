#pragma once
#include "LocalServer/Base/PointPrizes.h"
#include "LocalServer/Social/Calendar.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// An event in which the members of an alliance collect points together, by fights and by helping
// others. Every member who has earned a few points gets the prizes.
class AlliancePointsEvent : public SocialService {
public:
    explicit AlliancePointsEvent(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& order) override;
    void OnPlayerAction(Player& player, const PlayerAction& action) override;
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
private:
    struct Rules {
        std::string Event = {};
        int Bridge = 1, Least = 0;
    };
    const Rules& GetRules();
    void Update(Player& player, int64_t now);
    BaseObject& Begin(Player& player, BaseChange& base, const EventTime& time);
    void End(Player& player, BaseChange& base);
    void Count(Player& player, BaseChange& base, BaseObject& event, int64_t now);
    bool HasBroughtEnough(const BaseObject& event);  // whether the player has earned enough points to get prizes
    void AppendTimes(std::string& lines, const BaseObject& event, const EventTime& time) const;
    Rules mRules;
    PointPrizes mPrizes;
    // The start of the last event, if the event has been removed from the bases of all online players. -1: some of them
    // may still have it.
    int64_t mCleared = -1;
};

}  // namespace qd::server
