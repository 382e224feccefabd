#pragma once
#include "Game/Controllers/PlayerRelations.h"

namespace qd {

class MetaFleetController;
class MetaObjectController;

// What the owner of an object on a map is to the player. The colours of names, rings and pictures depend on it.
enum class Stance { NONE, OWN, ALLIED, FRIENDLY, ALERT, WAR };

// The part of the map that shows the stance. To find the stance, the game tries these rules in this order:
// - the object belongs to the player
// - its owner is an ally
// - its owner is an enemy in a civil war, and the two alliances aren't friendly
// - the two alliances have a relation
// - its owner is a friend or foe of the player
//
// Some parts of the map have exceptions.
enum class StanceUse {
    // clang-format off
    BASE,         // no exceptions
    FLEET,  // a fleet's looks; allies are treated like other players
    FLEET_LABEL,  // a fleet's name; a civil war counts as WAR even before it has begun, unless the relation is ALERT
    ESCORT,  // an escort's ring and mark; if the alliances have any relation, friends and foes don't count
    PLANET,  // civil wars, friends and foes don't count
    WARP,  // friends and foes count before civil wars and relations
    // clang-format on
};

struct OwnerRelations {
    bool IsOwn = false, IsAllied = false, IsFriend = false, IsFoe = false;
    std::optional<AllianceStance> Relation = {};
    PlayerRelations::CivilWar CivilWar = PlayerRelations::CivilWar::NONE;
};
Stance StanceOf(const OwnerRelations& facts, StanceUse use);
Stance StanceOf(std::string_view playerId, std::string_view allianceId, int homeSector, StanceUse use);
Stance StanceOf(const MetaObjectController& object, StanceUse use = StanceUse::BASE);
// The stance of the player who has destroyed the fleet, as its cargo belongs to that player. `NONE` if all players can
// take the cargo.
Stance StanceOfCargo(const MetaFleetController& wreck);

}  // namespace qd
