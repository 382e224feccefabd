#pragma once
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/Mirrored.h"
#include "Game/Utils/AllianceInfo.h"

namespace qd {

// One of the two players of a friendship.
struct FriendshipInfo {
    enum State { TIMEDOUT = -5, NOTFIT, FOE, IGNORE, DELETE, PENDING, ACCEPT };
    std::string Id, Name, Level = "0";
    int State = FOE;
    // `Time` is how many seconds are left to answer a request for friendship. `LastSeen` is in milliseconds since 1970.
    int64_t Time = 0, LastSeen = 0;
    AllianceInfo Alliance;

    // Reads what the server sends about one of the players. Throws `BadLine`.
    static FriendshipInfo Read(std::string_view record);
};

// A friendship between two players, or a request for one. In the data tree, "standing" is "friend" for a friendship,
// "asked" if this player has sent a request, and "asks" if the other player has sent one. "rem" is the time that is
// left to answer a request. The object is removed when a player ends the friendship or refuses the request.
class SocialFriendship : public ObjectController {
public:
    void Init() override;
    // Throws `BadLine` if the text can't be read, and then changes nothing.
    void ParseData(std::string_view data);
    // The player's own data in this friendship.
    const FriendshipInfo& FirstPlayer() const { return IsFirst(mPlayerOne) ? mPlayerOne : mPlayerTwo; }
    const FriendshipInfo& OtherPlayer() const { return IsFirst(mPlayerOne) ? mPlayerTwo : mPlayerOne; }

    // The other player has sent a request, and the player hasn't answered it.
    bool IsPending() const { return FirstPlayer().State == FriendshipInfo::PENDING; }
    bool IsRequested() const { return IsOn(FriendshipInfo::ACCEPT, FriendshipInfo::PENDING); }
    bool IsAccepted() const { return IsOn(FriendshipInfo::ACCEPT, FriendshipInfo::ACCEPT); }
    bool IsDeleted() const {
        return FirstPlayer().State < FriendshipInfo::PENDING || OtherPlayer().State < FriendshipInfo::PENDING;
    }
    bool IsOnline() const { return mOnline.Get() == "1"; }
    void SetOnlineStatus(bool isOnline);
    void SetLevel(int level);
    void UpdateLastSeen() const;

    // The player has accepted the request. The server may not have answered yet.
    bool HasAccepted() const { return mHasAccepted; }

    // These functions send the player's decision: accept the friendship, end or refuse it, or ignore the other player.
    void Accept() {
        mHasAccepted = true;
        Answer(FriendshipInfo::ACCEPT);
    }
    void Delete() const { Answer(FriendshipInfo::DELETE); }
    void Block() const { Answer(FriendshipInfo::IGNORE); }

    // Returns the id of the friendship with this player, which contains the ids of both players. The result is empty if
    // `playerId` isn't valid.
    static std::string MakeId(std::string_view playerId);
private:
    static bool IsFirst(const FriendshipInfo& player);
    bool IsOn(int own, int other) const { return FirstPlayer().State == own && OtherPlayer().State == other; }
    void Answer(int state) const;
    void ShowPlayers();
    FriendshipInfo mPlayerOne, mPlayerTwo;
    bool mHasAccepted = false;
    Countdown mExpiry{*this};
    Mirrored<std::string> mOnline{*this, "online", "0"};
};

}  // namespace qd
