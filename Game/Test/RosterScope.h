#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Test/RosterMember.h"
#include "Platform/Base/Slot.h"

namespace qd {

class RosterScope;
inline Slot<Ref<RosterScope>()> Roster;  // its door, which real scopes have in Game/Doors/RootView.h

// The player's alliance as its service tells of it: members, ranks and the rest at "instances.roster". The pattern for
// all social scopes.
class RosterScope : public GameController {
public:
    RosterScope();
    std::string_view ControllerTypeName() const override { return "RosterScope"; }
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }
    void ResponseOnAlliance(std::string_view lines);
    std::vector<std::string> Rows() const;  // the members by rank, each with the rank's name as a heading
    Event<> OnMembersChanged;               // once for all that came together
private:
    void ResponseOnFullDataSent() { mIsComplete = true; }
    static const LineTable<RosterScope> LINES;
    bool mIsComplete = false;
};

}  // namespace qd
