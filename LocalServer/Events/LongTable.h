#pragma once
#include "LocalServer/Base/PointPrizes.h"
#include "LocalServer/Social/Calendar.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// The long table: an event whose points are those of a whole alliance. Fights and helping hands of a player bring some,
// its other members do, too. Its prizes are for everybody who has brought a few themselves.
class LongTable : public SocialService {
public:
    explicit LongTable(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& order) override;
    void OnDeed(Player& player, const Deed& deed) override;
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
    bool HasBroughtEnough(const BaseObject& event);  // whether the player has brought enough to get prizes
    void AppendTimes(std::string& lines, const BaseObject& event, const EventTime& time) const;
    Rules mRules;
    PointPrizes mPrizes;
    int64_t mCleared = -1;  // begin of the last table that has ended for all who are here
};

}  // namespace qd::server
