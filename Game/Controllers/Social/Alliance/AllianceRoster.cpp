#include "Game/Controllers/Social/Alliance/AllianceRoster.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Lib/Core/Config.h"

namespace qd {

AllianceMemberController* AllianceRoster::FindMember(std::string_view playerId) const {
    return mAlliance.FindObj<AllianceMemberController>(
        [&](const AllianceMemberController& member) { return member.PlayerId() == playerId; });
}

AllianceMemberController* AllianceRoster::FindUserMember() const { return FindMember(Config::Inst().USER_ID); }

AllianceMemberController* AllianceRoster::FindLeader() const {
    return mAlliance.FindObj<AllianceMemberController>(
        [](const AllianceMemberController& member) { return member.IsLeader(); });
}

AllianceRankController* AllianceRoster::FindDefaultRank(int level) const {
    return mAlliance.FindObj<AllianceRankController>(
        [&](const AllianceRankController& rank) { return rank.Level() == level; });
}

bool AllianceRoster::UserHasPermission(AllianceRankController::Permissions permission) const {
    const AllianceMemberController* player = FindUserMember();
    const AllianceRankController* rank = player ? player->FindRank() : nullptr;
    return rank && rank->HasPermission(permission);
}

bool AllianceRoster::IsLeaderVotePassed() const {
    return CountVotes(AllianceMemberController::KICK) > CountVotes(AllianceMemberController::STAY);
}

int AllianceRoster::CountVotes(int vote) const {
    const auto members = mAlliance.FindAllObjectsOf<AllianceMemberController>();
    return static_cast<int>(std::ranges::count_if(members, [vote](const auto& one) { return one->Vote() == vote; }));
}

void AllianceRoster::Refresh() {
    for (const auto& member : mAlliance.FindAllObjectsOf<AllianceMemberController>()) member->FollowRank();
    RefreshRanks();
    RefreshFigures();
    RefreshMembersUIContext();
}

void AllianceRoster::RefreshRanks() const {
    const AllianceInfoController* info = mAlliance.FindAllianceInfo();
    if (!info) return;
    for (const auto& rank : mAlliance.FindAllObjectsOf<AllianceRankController>())
        rank->ApplyPermissions(info->IsPublic());
}

void AllianceRoster::RefreshFigures() const {
    int count = 0, officers = 0, captains = 0, online = 0;
    int64_t levels = 0;
    const AllianceMemberController* best = nullptr;
    const auto members = mAlliance.FindAllObjectsOf<AllianceMemberController>();
    for (const auto& member : members) {
        ++count;
        officers += member->Rank() == AllianceRankController::OFFICER;
        captains += member->IsCaptain();
        online += member->IsOnline();
        levels += member->Level();
        if (!best || member->Medals() >= best->Medals()) best = member.Get();
    }
    Context::Root().SetItem("hud.onlinemembers", online);
    const AllianceInfoController* info = mAlliance.FindAllianceInfo();
    if (!info || !best) return;
    const AllianceMemberController* leader = FindLeader();
    info->Write({{"members", count}, {"officers", officers}, {"numCaptains", captains},
        {"averageLevel", static_cast<int>(levels / count)}, {"topPlayer", ">/" + best->FullContextStr()},
        {"leader", ">/" + (leader ? leader : best)->FullContextStr()}});
}

void AllianceRoster::RefreshMembersUIContext() const {
    const AllianceMemberController* player = FindUserMember();
    const AllianceInfoController* info = mAlliance.FindAllianceInfo();
    if (!player || !info) return;
    info->Write({{"votesToStay", CountVotes(AllianceMemberController::STAY)},
        {"votesToGo", CountVotes(AllianceMemberController::KICK)}});
    const AllianceRankController* rank = FindDefaultRank(player->Rank());
    MemberActions::Situation now{.IsPublic = info->IsPublic(),
        .MayPromote = rank && rank->HasPermission(AllianceRankController::CHANGE_RANK)
            && rank->Level() < AllianceRankController::MEMBER - 1,
        .Vote = info->LeaderVoteActive(),
        .IsVotePassed = IsLeaderVotePassed()};
    for (const auto& member : mAlliance.FindAllObjectsOf<AllianceMemberController>()) {
        now.IsOwn = member.Get() == player;
        member->ShowActions(MemberActions::Of(member->Facts(), player->Facts(), now));
    }
}

}  // namespace qd
