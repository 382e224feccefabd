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
    // `Time` is the remaining time for an answer, in seconds; `LastSeen` is in milliseconds since 1970
    int64_t Time = 0, LastSeen = 0;
    AllianceInfo Alliance;

    // "ID:STATE:SECONDS:NAME:ALLIANCE|TAG|NAME:LEVEL:?:?:LAST_SEEN". Throws `BadLine`.
    static FriendshipInfo Read(std::string_view record);
};

// A friendship or a friendship request between two players. Dialogs read "standing" from its node: "friend", "asked" if
// the player has sent the request, or "asks" if the other player has. For a request, "rem" is the remaining time for an
// answer. The object is removed when one of the players ends the friendship or refuses the request.
class SocialFriendship : public ObjectController {
public:
    void Init() override;
    // Parses "?;WHO_ASKED;WHO_WAS_ASKED;?;?;ACCEPTED_AT". If that isn't possible, throws `BadLine` and changes nothing.
    void ParseData(std::string_view data);
    // the player's own record
    const FriendshipInfo& FirstPlayer() const { return IsFirst(mPlayerOne) ? mPlayerOne : mPlayerTwo; }
    const FriendshipInfo& OtherPlayer() const { return IsFirst(mPlayerOne) ? mPlayerTwo : mPlayerOne; }

    // the other player has sent a request, which the player hasn't answered
    bool IsPending() const { return FirstPlayer().State == FriendshipInfo::PENDING; }
    bool IsRequested() const { return IsOn(FriendshipInfo::ACCEPT, FriendshipInfo::PENDING); }
    bool IsAccepted() const { return IsOn(FriendshipInfo::ACCEPT, FriendshipInfo::ACCEPT); }
    bool IsDeleted() const {
        return FirstPlayer().State < FriendshipInfo::PENDING || OtherPlayer().State < FriendshipInfo::PENDING;
    }
    bool IsOnline() const { return mOnline.Get() == "1"; }
    void SetOnlineStatus(bool isOnline);
    void SetLevel(int level);
    void UpdateLastSeen() const;  // writes to the node how long ago the other player was online

    // the player has accepted the request, but the server may not have answered yet
    bool IsWelcome() const { return mIsWelcome; }

    // These send the player's decision: to accept the friendship, to end or refuse it, or to ignore the other player.
    void Accept() {
        mIsWelcome = true;
        Answer(FriendshipInfo::ACCEPT);
    }
    void Delete() const { Answer(FriendshipInfo::DELETE); }
    void Block() const { Answer(FriendshipInfo::IGNORE); }

    // "LOWER/HIGHER", made of the ids of both players; empty if `playerId` isn't a valid id
    static std::string MakeId(std::string_view playerId);
private:
    static bool IsFirst(const FriendshipInfo& player);
    bool IsOn(int own, int other) const { return FirstPlayer().State == own && OtherPlayer().State == other; }
    void Answer(int state) const;
    void ShowPlayers();
    FriendshipInfo mPlayerOne, mPlayerTwo;
    bool mIsWelcome = false;
    Countdown mExpiry{*this};
    Mirrored<std::string> mOnline{*this, "online", "0"};
};

}  // namespace qd
