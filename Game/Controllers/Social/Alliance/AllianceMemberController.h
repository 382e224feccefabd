#pragma once
#include "Game/Controllers/Social/Alliance/AllianceObjects.h"

namespace qd {

// Which buttons the player sees for a member. 0: hidden; 1: enabled; 2: disabled.
struct MemberActions {
    int StepDown = 0, Promote = 0, Demote = 0, Kick = 0, Leave = 0, VoteYes = 0, VoteNo = 0, ConfirmDemote = 0;
    int Manage = 0;  // other changes, such as making the member a captain
    bool operator==(const MemberActions&) const = default;

    // The values of a member that decide which buttons the player sees.
    struct Member {
        int Rank = AllianceRankController::MEMBER;
        bool IsActive = true;
        // The member's vote on the leader. 1: remove them; 0: keep them; -1: no vote yet.
        int Vote = -1;
    };
    struct Situation {
        // `IsOwn`: the member is the player. `IsPublic`: any player can join the alliance.
        bool IsOwn = false, IsPublic = false;
        bool MayPromote = false;
        KICKING_LEADER_STATUS Vote = KICKING_LEADER_STATUS::NONE;
        bool IsVotePassed = false;
    };
    static MemberActions Of(const Member& member, const Member& player, const Situation& now);
};

// A member of the player's alliance. "rankLink" in the member's node links to their rank. "UI" has the buttons that the
// player sees for the member.
class AllianceMemberController : public AllianceObjectController {
    using Text = std::string_view;
public:
    enum InactiveLeaderVote { NONE = -1, STAY, KICK };
    static constexpr Text PLAIN_RANK = "static.plainAllianceRank";  // used until the server has sent the member's rank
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
    void FollowRank();  // links the member to their rank; the server may send the rank later, or never

    MemberActions::Member Facts() const { return {Rank(), IsActiveMember(), Vote()}; }
    void ShowActions(const MemberActions& actions) const;
    void UpdateTimes() const;  // writes how long the member has been in the alliance, and how long they have been away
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
