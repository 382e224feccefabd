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
    int64_t Time = 0, LastSeen = 0;  // seconds for an answer; milliseconds since 1970
    AllianceInfo Alliance;

    // "ID:STATE:SECONDS:NAME:ALLIANCE|TAG|NAME:LEVEL:?:?:LAST_SEEN". Throws `BadLine`.
    static FriendshipInfo Read(std::string_view record);
};

// Two players who are friends, or one of whom has asked. Dialogs read "standing": "friend", "asked" by the player, or
// "asks" the player, for whose answer "rem" counts down. It ends when either of them wants no more of it.
class SocialFriendship : public ObjectController {
public:
    void Init() override;
    // "?;WHO_ASKED;WHO_WAS_ASKED;?;?;ACCEPTED_AT". Throws `BadLine`, and changes nothing then.
    void ParseData(std::string_view data);
    const FriendshipInfo& FirstPlayer() const { return IsFirst(mPlayerOne) ? mPlayerOne : mPlayerTwo; }  // the player
    const FriendshipInfo& OtherPlayer() const { return IsFirst(mPlayerOne) ? mPlayerTwo : mPlayerOne; }

    bool IsPending() const { return FirstPlayer().State == FriendshipInfo::PENDING; }  // the other one asks
    bool IsRequested() const { return IsOn(FriendshipInfo::ACCEPT, FriendshipInfo::PENDING); }
    bool IsAccepted() const { return IsOn(FriendshipInfo::ACCEPT, FriendshipInfo::ACCEPT); }
    bool IsDeleted() const {
        return FirstPlayer().State < FriendshipInfo::PENDING || OtherPlayer().State < FriendshipInfo::PENDING;
    }
    bool IsOnline() const { return mOnline.Get() == "1"; }
    void SetOnlineStatus(bool isOnline);
    void SetLevel(int level);
    void UpdateLastSeen() const;  // writes how long ago the other player was online

    bool IsWelcome() const { return mIsWelcome; }  // the player has accepted the request

    // The player's decisions: to accept the friendship, to end or refuse it, or to ignore the other player.
    void Accept() {
        mIsWelcome = true;
        Answer(FriendshipInfo::ACCEPT);
    }
    void Delete() const { Answer(FriendshipInfo::DELETE); }
    void Block() const { Answer(FriendshipInfo::IGNORE); }

    // "LOWER/HIGHER", of both players' ids; empty if `playerId` isn't one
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
