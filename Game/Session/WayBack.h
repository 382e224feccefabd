#pragma once

namespace qd {

struct CombatInitParams;

// Where the player goes from a battle.
enum class WayBack { BASE, HOME_PLANET, MAP };

struct BattleExit {
    int MapId = -1;         // on which the player was before
    bool IsForced = false;  // it isn't over: the player leaves, or has lost the connection
    bool IsReplay = false, IsBaseInCombat = false;
    bool HasResult = false, IsBaseHit = false;  // the player's own
};
WayBack FindWayBack(const CombatInitParams& battle, const BattleExit& exit);

}  // namespace qd
