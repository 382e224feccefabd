#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Test/RosterMember.h"
#include "Platform/Base/Slot.h"

namespace qd {

class RosterScope;
// Returns the player's alliance, for the dialogs that show it.
inline Slot<Ref<RosterScope>()> Roster;

// A sample of a scope, which contains all objects of one base, map, battle or alliance. This one contains the player's
// alliance with its members and ranks, at "instances.roster" in the data tree. Scopes about other players have this
// structure.
class RosterScope : public GameController {
public:
    RosterScope();
    std::string_view ControllerTypeName() const override { return "RosterScope"; }
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || GameController::Dispatch(line); }
    void ResponseOnAlliance(std::string_view lines);
    std::vector<std::string> Rows() const;  // sorted by rank, with the rank's name above each group
    Event<> OnMembersChanged;               // raised once for all members that have arrived together
private:
    void ResponseOnFullDataSent() { mIsComplete = true; }
    static const LineTable<RosterScope> LINES;
    bool mIsComplete = false;
};

}  // namespace qd
