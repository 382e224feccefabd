#pragma once
#include "Game/Controllers/Social/Alliance/AllianceMemberController.h"

namespace qd {

// Finds members of the alliance, and calculates the numbers that depend on all members.
class AllianceRoster {
public:
    explicit AllianceRoster(AllianceController& alliance) : mAlliance(alliance) {}
    AllianceMemberController* FindMember(std::string_view playerId) const;
    AllianceMemberController* FindUserMember() const;  // the player's own entry
    AllianceMemberController* FindLeader() const;
    AllianceRankController* FindDefaultRank(int level) const;
    bool UserHasPermission(AllianceRankController::Permissions permission) const;
    bool IsLeaderVotePassed() const;  // more members want to remove the leader than to keep them

    void Refresh();  // writes the calculated numbers to the data tree
private:
    int CountVotes(int vote) const;
    void RefreshRanks() const;
    void RefreshFigures() const;
    void RefreshMembersUIContext() const;
    AllianceController& mAlliance;
};

}  // namespace qd
