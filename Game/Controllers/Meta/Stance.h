#pragma once
#include "Game/Controllers/PlayerRelations.h"

namespace qd {

class MetaFleetController;
class MetaObjectController;

// How the owner of an object on a map stands to the player. It decides the colours of names, rings and pictures.
enum class Stance { NONE, OWN, ALLIED, FRIENDLY, ALERT, WAR };

// Where a stance is shown. The first of these that applies decides it: the object is the player's own, an ally's, an
// enemy's in a civil war, both alliances have a relation, or its owner is a friend or foe. Some places have exceptions.
enum class StanceFor {
    // clang-format off
    BASE,         // no exceptions
    FLEET,        // a fleet's look: an ally counts like anybody else
    FLEET_LABEL,  // a civil war counts as WAR even before it begins, unless the relation is ALERT
    ESCORT,       // its ring and mark: friends and foes count only without a relation
    PLANET,       // no civil wars, friends or foes
    WARP,         // friends and foes come before civil wars and relations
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
// The stance of the player who has beaten the fleet, as its cargo is theirs. NONE once everybody may take it.
Stance StanceOfCargo(const MetaFleetController& wreck);

}  // namespace qd
