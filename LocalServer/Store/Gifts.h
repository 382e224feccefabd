#pragma once
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// Gifts for a player's first visits, from the second one on. The next gift is ready some hours after the player has
// claimed the last one, and none is lost. A player who was away for a long time gets a parcel.
class Gifts : public SocialService {
public:
    explicit Gifts(Community& community) : SocialService(community, {}) {}
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
    bool IsAnyWaiting(const Player& player) const;
private:
    void Load();
    void Tell(Player& player, BaseChange& base, BaseObject& gifts);
    const char* Take(Player& player, BaseChange& base, BaseObject& gifts);
    void SendParcel(Player& player, BaseChange& base);
    const char* TakeParcel(Player& player, BaseChange& base, const BaseObject& manager, std::string_view id);

    Amounts mGifts, mParcel;
    int64_t mAnnouncedUntil = 0;  // gifts that were ready before this date have been announced
    // In milliseconds. `mEvery`: between two gifts. `mAway`: the absence after which a parcel comes. `mAgain`: between
    // two parcels.
    int64_t mEvery = 0, mAway = 0, mAgain = 0;
};

}  // namespace qd::server
