#pragma once
#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Base/PointPrizes.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// An event of some days. Each victory of the player makes the raiders angrier. Once they are angry enough, the player
// can call them to the base. Beating them off earns points, and points bring prizes.
class Siege : public SocialService {
public:
    explicit Siege(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& order) override;
    void OnPlayerAction(Player& player, const PlayerAction& action) override;
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
private:
    struct Rules {
        std::string Event = {};
        int Bridge = 1, Rage = 1, Seconds = 60;  // `Seconds`: the longest time that an attack lasts
        PointPrizes Prizes = {};
    };
    const Rules& GetRules();
    EventDates DatesAt(int64_t now) const;
    void Update(BaseChange& base, int64_t now);
    const char* CallRaiders(Player& player, BaseChange& base, BaseObject& event);
    Rules mRules;
};

}  // namespace qd::server
