#pragma once

namespace qd {

struct CombatInitParams;

enum class ViewAfterBattle { BASE, HOME_PLANET, MAP };

struct BattleExit {
    int MapId = -1;         // the map that was shown before the battle
    bool IsForced = false;  // the battle isn't over, but the player leaves it or has lost the connection
    bool IsReplay = false, IsBaseInCombat = false;
    // Whether there is a report of the battle, and whether the player's own base was attacked.
    bool HasResult = false, IsBaseHit = false;
};
ViewAfterBattle FindViewAfterBattle(const CombatInitParams& battle, const BattleExit& exit);

}  // namespace qd
