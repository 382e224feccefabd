#include "Game/Controllers/PlayerRelations.h"
#include "Game/Doors/RootView.h"

namespace qd {

PlayerRelations::PlayerRelations() { doors::RootView::Relations.SetObject(this); }

void PlayerRelations::SetAllianceId(Text allianceId) {
    if (allianceId == mAllianceId) return;
    mAllianceId = allianceId;
    mRelations.clear();
    OnAllianceChanged.Raise("");
}

std::optional<AllianceStance> PlayerRelations::RelationTo(Text allianceId) const {
    const auto found = mRelations.find(allianceId);
    return found == mRelations.end() ? std::nullopt : std::optional(found->second);
}

void PlayerRelations::SetRelation(Text allianceId, std::optional<AllianceStance> stance) {
    if (stance == RelationTo(allianceId)) return;
    const std::string id(allianceId);
    if (stance) mRelations[id] = *stance;
    else mRelations.erase(id);
    OnAllianceChanged.Raise(id);
}

PlayerRelations::CivilWar PlayerRelations::CivilWarWith(int homeSector) {
    CivilWar known = CivilWar::NONE;
    OnCivilWarAsked.Raise(homeSector, known);
    return known;
}

void PlayerRelations::Set(Ids& ids, Text playerId, bool isIn) {
    const std::string id(playerId);
    if (isIn ? ids.insert(id).second : ids.erase(id) > 0) OnPlayerChanged.Raise(id);
}

}  // namespace qd
