#pragma once
#include "Game/Controllers/PlayerRelations.h"

namespace qd {

class MetaFleetController;
class MetaObjectController;

// How somebody on a map stands to the player: what names, rings and looks are coloured by.
enum class Stance { NONE, OWN, ALLIED, FRIENDLY, ALERT, WAR };

// For the most part: the player's own, allies, civil wars, the relation of both alliances, friends, foes. Each place of
// the game has its own exceptions.
enum class StanceFor {
    // clang-format off
    BASE,         // as above
    FLEET,        // its look: allies have none
    FLEET_LABEL,  // a civil war is one before it begins, but for those on alert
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
Stance StanceOfCargo(const MetaFleetController& wreck);  // of who has beaten it; none once everybody may take it

}  // namespace qd
