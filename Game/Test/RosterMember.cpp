#include "Game/Test/RosterMember.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/GameController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"

namespace qd {

void RosterMember::Init() {
    Write({{"name", ""}, {"playerId", ""}, {"level", 0}, {"medals", 0}, {"culled", 0}, {"online", 0}, {"active", 1},
        {"rankLink", ">/static.allianceRankLink"}});
    for (const char* action : {"StepDown", "Promote", "Demote", "Kick", "Leave"})
        Node().SetItem("UI." + std::string(action), 0);
}

void RosterMember::OnPropertySet(std::string_view name, const Value& value) {
    if (name == "rank") Node().SetItem("rankLink", ">/" + Scope()->InstancePath() + "." + std::string(value.Text()));
}

void RosterMember::ShowActions(const RosterMember& player, bool isPublic) const {
    struct Offers {
        int StepDown, Promote, Demote, Kick, Leave;
    };

    static constexpr Offers OWN[] = {{1, 0, 0, 0, 0}, {0, 0, 0, 0, 1}, {0, 0, 0, 0, 1}};
    // The row is the rank of the other member, and the column is the player's rank. 0: hidden, 1: possible, 2: shown
    // but not possible.
    static constexpr Offers OF_OTHERS[3][3] = {{{2, 0, 0, 0, 0}, {2, 0, 0, 0, 0}, {0, 2, 0, 0, 0}},
        {{0, 0, 1, 2, 0}, {0, 2, 0, 2, 0}, {0, 2, 0, 2, 0}}, {{0, 1, 0, 1, 0}, {0, 2, 0, 1, 0}, {0, 2, 0, 2, 0}}};
    Offers may = &player == this ? OWN[Rank()] : OF_OTHERS[Rank()][player.Rank()];
    // active members of a public alliance can't be kicked
    if (isPublic && &player != this && Rank() == MEMBER && player.Rank() != MEMBER) {
        if (Node().GetValueOrElse("active", 1) == 1) may.Kick = player.Rank() == LEADER ? 2 : 0;
        else may.Promote = 1;
    }
    Write({{"UI.StepDown", may.StepDown}, {"UI.Promote", may.Promote}, {"UI.Demote", may.Demote}, {"UI.Kick", may.Kick},
        {"UI.Leave", may.Leave}});
}

void RosterMember::ChangeRank(Level level) const {
    for (const auto& rank : Scope()->AllObjects())
        if (int id = 0; rank->Kind() == "AllianceRank" && rank->Node().GetValueOrElse("level", -1) == level
            && FromText(rank->Id(), id))
            doors::RootView::BaseComms()->SendAllianceCommand(
                AllianceMessage::AllianceClient2BaseChangeRank(PlayerId(), id));
}

void RosterMember::Kick() const {
    doors::RootView::BaseComms()->SendAllianceCommand(AllianceMessage::AllianceClient2BaseKick(PlayerId()));
}

void RosterMember::Locate() const { doors::Maps::ShowBaseOf(PlayerId()); }

}  // namespace qd
