#pragma once
#include "Game/Controllers/Social/Alliance/AllianceMemberController.h"

namespace qd {

// Finds members of the alliance, and calculates numbers about all members.
class AllianceRoster {
public:
    explicit AllianceRoster(AllianceController& alliance) : mAlliance(alliance) {}
    AllianceMemberController* FindMember(std::string_view playerId) const;
    AllianceMemberController* FindUserMember() const;
    AllianceMemberController* FindLeader() const;
    AllianceRankController* FindDefaultRank(int level) const;
    bool UserHasPermission(AllianceRankController::Permissions permission) const;
    bool IsLeaderVotePassed() const;  // most votes are for removing the leader

    void Refresh();
private:
    int CountVotes(int vote) const;
    void RefreshRanks() const;
    void RefreshFigures() const;
    void RefreshMembersUIContext() const;
    AllianceController& mAlliance;
};

}  // namespace qd
