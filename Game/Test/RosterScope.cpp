#include "Game/Test/RosterScope.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"

namespace qd {

const LineTable<RosterScope> RosterScope::LINES{{decltype(LINES)::On<&RosterScope::ResponseOnFullDataSent>("hs")}};

RosterScope::RosterScope() : GameController("instances.roster") {
    SetDefaultType<ObjectController>();  // for objects that have no class of their own, such as ranks
    Register<RosterMember>("AllianceMember");
    Roster.SetObject(this);
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
        comms->On("alli client ").Set<&RosterScope::ResponseOnAlliance>(this);
}

void RosterScope::ResponseOnAlliance(std::string_view lines) {
    DispatchText(lines);
    const auto* player = FindObj<RosterMember>(
        [](const RosterMember& member) { return member.PlayerId() == std::string_view(Config::Inst().USER_ID); });
    if (!mIsComplete || !player) return;
    for (const auto& member : FindAllObjectsOf<RosterMember>())
        member->ShowActions(*player, CurrentContext()->GetValueOrElse("info.public", 0) == 1);
    OnMembersChanged.Raise();
}

std::vector<std::string> RosterScope::Rows() const {
    auto members = FindAllObjectsOf<RosterMember>();
    std::ranges::stable_sort(members, {}, [](const auto& member) { return member->Place(); });
    std::vector<std::string> rows;
    for (std::string heading; const auto& member : members) {
        const std::string rank = member->Node().GetValueOrElse("rankLink.name", "");
        if (std::exchange(heading, rank) != rank) rows.push_back(rank);
        rows.push_back(member->Path());
    }
    return rows;
}

}  // namespace qd
