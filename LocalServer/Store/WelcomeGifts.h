#pragma once
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// Gives new players a series of gifts, beginning with their second visit. The next gift is ready some hours after the
// player has claimed the last one. A gift waits until it is claimed. A player who comes back after a long time gets a
// parcel of items in addition.
class WelcomeGifts : public SocialService {
public:
    explicit WelcomeGifts(Community& community) : SocialService(community, {}) {}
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
    // Times in milliseconds. `mEvery`: how long a player waits for the next gift. `mAway`: how long a player must be
    // away to get a parcel. `mAgain`: the shortest time between two parcels.
    int64_t mEvery = 0, mAway = 0, mAgain = 0;
};

}  // namespace qd::server
