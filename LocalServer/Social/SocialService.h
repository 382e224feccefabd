#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

class Community;

// Something that a player has done, for all services that count it or comment on it.
struct Deed {
    enum class Kind { VICTORY, RAID_WON, RAID_LOST, HELP };
    Kind Is = Kind::VICTORY;
    std::string Enemy = {};  // the enemy's name in the definitions
    int Captain = 0;         // the captain whose fleet or base it was
    bool IsBase = false;
    std::string Battle = {};  // the battle's ID
    int Medals = 0;           // the medals that it brings
};

// Base of all services for players, such as chat, alliances and events. `Community` calls a service when a player sends
// a line or an order, connects, or has done something. Services send their answers with `Community::Tell`, and keep
// their data in `Records.h`. Network's thread.
class SocialService {
public:
    static constexpr int64_t NEVER = std::numeric_limits<int64_t>::max();
    static constexpr char NOT_HANDLED[] = "";  // compared by its address, so there must be only one such text

    // Lines that begin with one of `words` are for this service.
    SocialService(Community& community, Words words) : mCommunity(community), mWords(std::move(words)) {}
    virtual ~SocialService() = default;
    SocialService(const SocialService&) = delete;

    bool Knows(std::string_view word) const { return std::ranges::find(mWords, word) != mWords.end(); }
    // A line that begins with one of its words, from either channel: "alli base join 11". Players may write anything
    // into it, up to the length of a line.
    virtual void HandleLine(Player&, const Words&, std::string_view /*line*/) {}
    // Handles an order to an object of the player's base, such as "c 88 aw,7", before the base's own rules do. Returns
    // null if it is done, the reason if it is refused, or `NOT_HANDLED`.
    virtual const char* HandleOrder(Player&, BaseChange&, BaseObject&, const Words&) { return NOT_HANDLED; }
    virtual void OnDeed(Player&, const Deed&) {}
    virtual void Rename(Player&) {}  // called when the player's name has changed
    // Called when a battle of the player's fleet is over. The outcome 1 is a victory.
    virtual void EndFight(Player&, const Fight&, int /*outcome*/) {}
    virtual void OnConnected(Player&) {}     // the client shows the base, and knows nothing of this service yet
    virtual void OnDisconnected(Player&) {}  // the player's last device has disconnected
    // Does what is due by `now`, and returns the next date at which something is due.
    virtual int64_t RunDueWork(int64_t /*now*/) { return NEVER; }
protected:
    Community& mCommunity;
private:
    const Words mWords;
};

}  // namespace qd::server
