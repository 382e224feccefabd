#pragma once
#include "Game/Controllers/Social/Alliance/AllianceObjects.h"

namespace qd {

// What the player may do with a member. 0: the button is hidden; 1: it can be used; 2: it's shown, but disabled.
struct MemberActions {
    int StepDown = 0, Promote = 0, Demote = 0, Kick = 0, Leave = 0, VoteYes = 0, VoteNo = 0, ConfirmDemote = 0;
    int Manage = 0;  // other changes, such as making the member a captain
    bool operator==(const MemberActions&) const = default;

    // What these rules need to know about a member.
    struct Member {
        int Rank = AllianceRankController::MEMBER;
        bool IsActive = true;
        // the member's vote on the leader: 1 to remove them, 0 to keep them, -1 if the member hasn't voted
        int Vote = -1;
    };
    struct Situation {
        // `IsOwn`: the member is the player; `IsPublic`: the alliance is open to everybody
        bool IsOwn = false, IsPublic = false;
        bool MayPromote = false;  // the player's rank allows promotions
        KICKING_LEADER_STATUS Vote = KICKING_LEADER_STATUS::NONE;
        bool IsVotePassed = false;
    };
    static MemberActions Of(const Member& member, const Member& player, const Situation& now);
};

// A member of the player's alliance. In the member's node, "rankLink" leads to their rank, and "UI" says what the
// player may do with them.
class AllianceMemberController : public AllianceObjectController {
    using Text = std::string_view;
public:
    enum InactiveLeaderVote { NONE = -1, STAY, KICK };
    static constexpr Text PLAIN_RANK = "static.plainAllianceRank";  // for members whose rank the server hasn't sent
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;

    std::string PlayerId() const { return Node().GetValueOrElse("playerId", ""); }
    int Rank() const {
        return Node().GetValueOrElse("rankLink.level", static_cast<int>(AllianceRankController::MEMBER));
    }
    bool IsLeader() const { return Rank() == AllianceRankController::LEADER; }
    bool IsCaptain() const { return Node().GetValueOrElse("captain", 0) == 1; }
    int Medals() const { return Node().GetValueOrElse("medals", 0); }
    int Level() const { return Node().GetValueOrElse("level", 0); }
    bool IsOnline() const { return Node().GetValueOrElse("online", 0) == 1; }
    int Vote() const { return Node().GetValueOrElse("vote", static_cast<int>(NONE)); }
    bool IsActiveMember() const { return Node().GetValueOrElse("active", 1) != 0; }
    int64_t LastFeedReadTime() const { return mLastFeedReadTime; }
    AllianceRankController* FindRank() const;
    void FollowRank();  // links the rank to the member; the server may send the rank later than the member, or never

    MemberActions::Member Facts() const { return {Rank(), IsActiveMember(), Vote()}; }
    void ShowActions(const MemberActions& actions) const;
    void UpdateTimes() const;  // how long the member has belonged to the alliance, and how long they have been away
    void UpdateInactiveProcess();
private:
    void ResponseOnRank(Text rankId);
    void ResponseOnSeen(int64_t seconds);  // seconds since 1970
    void ResponseOnJoined(int64_t seconds);
    void ResponseOnFeedRead(int64_t milliseconds) { mLastFeedReadTime = milliseconds; }
    void ResponseOnVip(Text rank) const;
    void OnMemberInactive();
    static const PropertyTable<AllianceMemberController> PROPERTIES;
    Countdown mScheduledInactive{*this, "inactive"};
    std::string mRankId, mRankPlace;
    int64_t mSeen = 0, mJoined = 0;
    int64_t mLastFeedReadTime = std::numeric_limits<int64_t>::max();
};

}  // namespace qd
