#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Test/RosterMember.h"
#include "Platform/Base/Slot.h"

namespace qd {

class RosterScope;
inline Slot<Ref<RosterScope>()> Roster;  // real scopes have such a slot in Game/Doors/RootView.h

// The player's alliance as its server tells of it, at "instances.roster" in the data tree: members, ranks and more. All
// scopes about other players are built like it.
class RosterScope : public GameController {
public:
    RosterScope();
    std::string_view ControllerTypeName() const override { return "RosterScope"; }
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }
    void ResponseOnAlliance(std::string_view lines);
    std::vector<std::string> Rows() const;  // the members by rank, with the name of each rank above them
    Event<> OnMembersChanged;               // raised once for all members that came together
private:
    void ResponseOnFullDataSent() { mIsComplete = true; }
    static const LineTable<RosterScope> LINES;
    bool mIsComplete = false;
};

}  // namespace qd
