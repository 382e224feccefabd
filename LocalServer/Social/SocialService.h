#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

class Community;

// Something that a player has done. All services are told about it, for example to count points.
struct PlayerAction {
    enum class Kind { VICTORY, RAID_WON, RAID_LOST, HELP };
    Kind Is = Kind::VICTORY;
    std::string Enemy = {};  // the enemy's ID in the definitions
    int Captain = 0;         // the computer player who was attacked; 0: none
    bool IsBase = false;
    std::string Battle = {};
    int Medals = 0;
};

// Base class of all services for players, such as chat, alliances and events. `Community` calls a service when a player
// sends a line or an order, connects, or has done something. Services send answers with `Community::Tell`, and store
// their data in the structs of `Records.h`. Used only on the network's thread.
class SocialService {
public:
    static constexpr int64_t NEVER = std::numeric_limits<int64_t>::max();
    static constexpr char NOT_HANDLED[] = "";  // recognised by its address, not by its text

    // The service gets all lines that begin with one of `words`.
    SocialService(Community& community, Words words) : mCommunity(community), mWords(std::move(words)) {}
    virtual ~SocialService() = default;
    SocialService(const SocialService&) = delete;

    bool Knows(std::string_view word) const { return std::ranges::find(mWords, word) != mWords.end(); }
    // Handles a line such as "alli base join 11", whose first word belongs to this service. The rest of the line can
    // contain anything, since it comes from a client.
    virtual void HandleLine(Player&, const Words&, std::string_view /*line*/) {}
    // Handles an order to an object of the player's base. The services get each order before the base does. Returns
    // null if the order is carried out, the reason if it is refused, or `NOT_HANDLED` if it is unknown to the service.
    virtual const char* HandleOrder(Player&, BaseChange&, BaseObject&, const Words&) { return NOT_HANDLED; }
    virtual void OnPlayerAction(Player&, const PlayerAction&) {}
    virtual void Rename(Player&) {}
    // Called at the end of a battle in which a fleet of the player has fought. `outcome` is 1 for a victory.
    virtual void EndFight(Player&, const Fight&, int /*outcome*/) {}
    // Called when a client shows the player's base; the client has no data of this service yet.
    virtual void OnConnected(Player&) {}
    virtual void OnDisconnected(Player&) {}
    // Does all work that is due at `now`, and returns the date of the next work.
    virtual int64_t RunDueWork(int64_t /*now*/) { return NEVER; }
protected:
    Community& mCommunity;
private:
    const Words mWords;
};

}  // namespace qd::server
