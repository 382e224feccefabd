#pragma once

namespace qd {

struct CombatInitParams;

// The view that is shown after a battle.
enum class ViewAfterBattle { BASE, HOME_PLANET, MAP };

struct BattleExit {
    int MapId = -1;         // the map on which the player was before
    bool IsForced = false;  // the battle isn't over: the player leaves, or has lost the connection
    bool IsReplay = false, IsBaseInCombat = false;
    // whether there is a report, and whether the player's own base was attacked
    bool HasResult = false, IsBaseHit = false;
};
ViewAfterBattle FindViewAfterBattle(const CombatInitParams& battle, const BattleExit& exit);

}  // namespace qd
