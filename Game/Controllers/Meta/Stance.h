#pragma once
#include "Game/Controllers/PlayerRelations.h"

namespace qd {

class MetaFleetController;
class MetaObjectController;

// What the owner of an object on a map is to the player. Decides the colours of names, rings and pictures.
enum class Stance { NONE, OWN, ALLIED, FRIENDLY, ALERT, WAR };

// Where a stance is shown. The first rule that applies decides the stance: the object belongs to the player; its owner
// is an ally; its owner is an enemy in a civil war; the two alliances have a relation; its owner is a friend or foe.
// Some places have exceptions.
enum class StanceFor {
    // clang-format off
    BASE,         // no exceptions
    FLEET,  // a fleet's look; allies are treated like other players
    FLEET_LABEL,  // a civil war already counts as WAR before it begins, unless the relation is ALERT
    ESCORT,  // an escort's ring and mark; friends and foes only count if the alliances have no relation
    PLANET,  // without the rules for civil wars, friends and foes
    WARP,  // the rule for friends and foes comes before those for civil wars and relations
    // clang-format on
};

struct StanceFacts {
    bool IsOwn = false, IsAllied = false, IsFriend = false, IsFoe = false;
    std::optional<AllianceStance> Relation = {};
    PlayerRelations::CivilWar CivilWar = PlayerRelations::CivilWar::NONE;
};
Stance StanceOf(const StanceFacts& facts, StanceFor place);
Stance StanceOf(std::string_view playerId, std::string_view allianceId, int homeSector, StanceFor place);
Stance StanceOf(const MetaObjectController& object, StanceFor place = StanceFor::BASE);
// The stance of the player who has destroyed the fleet, because the cargo belongs to that player. `NONE` once everybody
// may take the cargo.
Stance StanceOfCargo(const MetaFleetController& wreck);

}  // namespace qd
