#pragma once
#include "Game/Controllers/Social/Alliance/AllianceMemberController.h"

namespace qd {

// Finds members of the alliance, and works out the figures that follow from all of them.
class AllianceRoster {
public:
    explicit AllianceRoster(AllianceController& alliance) : mAlliance(alliance) {}
    AllianceMemberController* FindMember(std::string_view playerId) const;
    AllianceMemberController* FindUserMember() const;  // the player's own entry
    AllianceMemberController* FindLeader() const;
    AllianceRankController* FindDefaultRank(int level) const;
    bool UserHasPermission(AllianceRankController::Permissions permission) const;
    bool IsLeaderVotePassed() const;  // more want the leader to go than to stay

    void Refresh();  // writes these figures to the data tree
private:
    int CountVotes(int vote) const;
    void RefreshRanks() const;
    void RefreshFigures() const;
    void RefreshMembersUIContext() const;
    AllianceController& mAlliance;
};

}  // namespace qd
