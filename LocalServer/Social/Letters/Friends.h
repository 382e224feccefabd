#pragma once
#include "LocalServer/Social/SocialService.h"
#include "LocalServer/World/Records.h"

namespace qd::server {

// Friendships, to which both people must agree, and each player's own lists of friends and foes.
class Friends : public SocialService {
public:
    // What each of the two people has answered. Clients use the same numbers. Whoever sends a request has thereby
    // accepted the friendship.
    enum State { PENDING = 0, ACCEPTED = 1, DELETED = -1, IGNORED = -2, FULL = -4, TIMED_OUT = -5 };

    explicit Friends(Community& community) : SocialService(community, {"friend"}) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void OnConnected(Player& player) override;
    void Rename(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
    void Ask(int asker, int asked);
    bool AreFriends(int one, int other);
private:
    enum Action { REQUEST_CREATED = 1, REQUEST_CANCELED = 2, ENDED = 3, REQUEST_ACCEPTED = -1, REQUEST_DECLINED = -2 };
    Friendship* Find(int one, int other);
    int Count(int person) const;
    void TellInfo(const Player& player, const Friendship& friendship);
    void TellAll(Player& player);
    void TellNews(const Friendship& friendship, int by, Action action);
    void SetState(Friendship& friendship, int who, int state);
    void Forget(const Friendship& friendship);
    void TellOnline(int64_t now);

    std::map<int, bool> mOnline;  // for each computer player, the online state that players were told last
};

}  // namespace qd::server
