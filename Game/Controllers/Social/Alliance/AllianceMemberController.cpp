#include "Game/Controllers/Social/Alliance/AllianceMemberController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Core/Utils/OSTime.h"

namespace qd {

const PropertyTable<AllianceMemberController> AllianceMemberController::PROPERTIES{
    {decltype(PROPERTIES)::On<&AllianceMemberController::ResponseOnRank>("rank")},
    {decltype(PROPERTIES)::On<&AllianceMemberController::ResponseOnSeen>("seen")},
    {decltype(PROPERTIES)::On<&AllianceMemberController::ResponseOnJoined>("joined")},
    {decltype(PROPERTIES)::On<&AllianceMemberController::ResponseOnFeedRead>("lastEvent")},
    {decltype(PROPERTIES)::On<&AllianceMemberController::UpdateInactiveProcess>("active")},
    {decltype(PROPERTIES)::On<&AllianceMemberController::ResponseOnVip>("vip")},
};

void AllianceMemberController::Init() {
    AllianceObjectController::Init();
    Write({{"name", ""}, {"playerId", ""}, {"rankLink", ">/" + std::string(PLAIN_RANK)}, {"vipRank", VipPath("")},
        {"active", 1}, {"vote", static_cast<int>(NONE)}});
    for (const char* number : {"level", "medals", "culled", "online", "captain"}) Node().SetItem(number, 0);
    UpdateTimes();
    ShowActions({});
}

void AllianceMemberController::OnPropertySet(Text name, const Value& value) {
    AllianceObjectController::OnPropertySet(name, value);
    PROPERTIES.Dispatch(*this, name, value);
}

AllianceRankController* AllianceMemberController::FindRank() const {
    return Controller().FindObj<AllianceRankController>(mRankId);
}

void AllianceMemberController::ResponseOnRank(Text rankId) {
    mRankId = rankId;
    FollowRank();
}

void AllianceMemberController::FollowRank() {
    const AllianceRankController* rank = FindRank();
    const std::string place = rank ? rank->FullContextStr() : std::string(PLAIN_RANK);
    if (std::exchange(mRankPlace, place) == place) return;
    Node().SetItem("rankLink", ">/" + place);
    UpdateInactiveProcess();  // leaders count as inactive earlier than other members
}

void AllianceMemberController::ResponseOnVip(Text rank) const { Node().SetItem("vipRank", VipPath(rank)); }

static int SecondsSince(int64_t seconds) { return OSTime::SecondsSinceIfKnown(seconds * 1000); }

void AllianceMemberController::UpdateTimes() const {
    Write({{"loyalty", SecondsSince(mJoined)}, {"lastSeen", SecondsSince(mSeen)}});
}

void AllianceMemberController::ResponseOnJoined(int64_t seconds) {
    mJoined = OSTime::Limited(seconds);
    UpdateTimes();
}

void AllianceMemberController::ResponseOnSeen(int64_t seconds) {
    mSeen = OSTime::Limited(seconds);
    UpdateTimes();
    UpdateInactiveProcess();
}

// ---- Inactive members ----

void AllianceMemberController::UpdateInactiveProcess() {
    mScheduledInactive.End();
    const std::string hours = Node().GetValueOrElse(
        IsLeader() ? "type.leaderInactiveHours" : "type.memberInactiveHours", "");
    int most = 0;
    if (mSeen <= 0 || !IsActiveMember() || !FromText(hours, most)) return;
    const auto left = static_cast<double>(mSeen + int64_t{most} * 3600 - OSTime::GetUTCTime());
    mScheduledInactive.Run(
        New<ScheduledCall>(Call::Make<&AllianceMemberController::OnMemberInactive>(this), std::max(left, 0.0)));
}

void AllianceMemberController::OnMemberInactive() {
    Node().SetItem("active", 0);
    Controller().NoteChange();
}

// ---- Allowed actions ----

void AllianceMemberController::ShowActions(const MemberActions& actions) const {
    Write({{"UI.StepDown", actions.StepDown}, {"UI.Promote", actions.Promote}, {"UI.Demote", actions.Demote},
        {"UI.Kick", actions.Kick}, {"UI.Leave", actions.Leave}, {"UI.VoteYes", actions.VoteYes},
        {"UI.VoteNo", actions.VoteNo}, {"UI.ConfirmDemote", actions.ConfirmDemote}, {"UI.Manage", actions.Manage}});
}

// What the player can do with the leader. If the leader is away, the members vote on removing them.
static MemberActions ActionsOnLeader(
    const MemberActions::Member& leader, const MemberActions::Member& player, const MemberActions::Situation& now) {
    using Member = AllianceMemberController;
    if (now.IsOwn) return {.StepDown = 1, .Manage = 1};
    const bool isLow = player.Rank == AllianceRankController::MEMBER;
    if (leader.IsActive) return {.StepDown = isLow ? 0 : 2, .Promote = isLow ? 2 : 0, .Manage = 2};
    if (now.Vote == KICKING_LEADER_STATUS::KICKING && now.IsVotePassed && player.Vote != Member::NONE)
        return {.ConfirmDemote = player.Vote == Member::KICK ? 1 : 2};
    if (now.Vote == KICKING_LEADER_STATUS::NONE || player.Vote == Member::NONE) return {.VoteYes = 1, .VoteNo = 1};
    return {.VoteYes = player.Vote == Member::KICK ? 2 : 0, .VoteNo = player.Vote == Member::KICK ? 0 : 2};
}

MemberActions MemberActions::Of(const Member& member, const Member& player, const Situation& now) {
    using Rank = AllianceRankController;
    if (member.Rank == Rank::LEADER) return ActionsOnLeader(member, player, now);
    if (now.IsOwn) return {.Leave = 1, .Manage = 1};
    if (player.Rank == Rank::MEMBER) return {.Promote = 2, .Kick = 2, .Manage = 2};
    if (member.Rank == Rank::OFFICER)
        return player.Rank == Rank::LEADER ? MemberActions{.Demote = 1, .Kick = 2, .Manage = 1}
                                           : MemberActions{.Promote = 2, .Kick = 2, .Manage = 2};
    const bool mayGo = !now.IsPublic || !member.IsActive;  // an open alliance can't remove active members
    if (player.Rank == Rank::LEADER) return {.Promote = 1, .Kick = mayGo ? 1 : 2, .Manage = 1};
    const bool isAway = now.IsPublic && !member.IsActive;
    return {.Promote = isAway || now.MayPromote ? 1 : 2, .Kick = mayGo ? 1 : 0, .Manage = 1};
}

}  // namespace qd
