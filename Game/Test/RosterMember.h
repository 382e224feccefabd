#pragma once
#include "Game/Controllers/ObjectController.h"

namespace qd {

// A member of the sample's alliance, at "instances.roster.ID". "UI" below it says what the player may do with them: 0
// nothing, 1 do it, 2 see that it can't be done.
class RosterMember : public ObjectController {
public:
    enum Level { LEADER, OFFICER, MEMBER };
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    void ShowActions(const RosterMember& player, bool isPublic) const;
    void ChangeRank(Level level) const;  // what the player orders
    void Kick() const;
    void Locate() const;
    std::string PlayerId() const { return Node().GetValueOrElse("playerId", ""); }
    Level Rank() const { return static_cast<Level>(std::clamp(Node().GetValueOrElse("rankLink.level", 2), 0, 2)); }
    // By which lists are sorted.
    auto Place() const {
        return std::tuple(Rank(), Node().GetValueOrElse("culled", 0), -Node().GetValueOrElse("medals", 0));
    }
};

}  // namespace qd
