#pragma once
#include "Game/Controllers/ObjectController.h"

namespace qd {

// A member of the alliance that the dialog `RosterSample` shows. This class writes to the data tree what the player may
// do with the member, such as "UI.Kick": 0 hides the button, 1 shows it, and 2 shows it greyed out.
class RosterMember : public ObjectController {
public:
    enum Level { LEADER, OFFICER, MEMBER };
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    void ShowActions(const RosterMember& player, bool isPublic) const;
    void ChangeRank(Level level) const;  // this function and the next two send an order of the player
    void Kick() const;
    void Locate() const;
    std::string PlayerId() const { return Node().GetValueOrElse("playerId", ""); }
    Level Rank() const { return static_cast<Level>(std::clamp(Node().GetValueOrElse("rankLink.level", 2), 0, 2)); }
    // The value by which lists sort members.
    auto Place() const {
        return std::tuple(Rank(), Node().GetValueOrElse("culled", 0), -Node().GetValueOrElse("medals", 0));
    }
};

}  // namespace qd
