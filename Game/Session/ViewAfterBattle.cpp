#include "Game/Session/ViewAfterBattle.h"
#include "Game/Views/ViewInitParams.h"

namespace qd {

ViewAfterBattle FindViewAfterBattle(const CombatInitParams& battle, const BattleExit& exit) {
    constexpr int FIRST_MAP = 100;
    const ViewAfterBattle map = exit.MapId >= FIRST_MAP ? ViewAfterBattle::MAP : ViewAfterBattle::BASE;
    if (!exit.IsForced) {
        if (!exit.HasResult) return map;
        if (exit.IsBaseHit) return ViewAfterBattle::BASE;
        return battle.ReturnToBase && !battle.ReturnWorker ? ViewAfterBattle::BASE : map;
    }
    // the base isn't shown while it is under attack
    const ViewAfterBattle home = exit.IsBaseInCombat ? ViewAfterBattle::HOME_PLANET : ViewAfterBattle::BASE;
    if (!battle.ReturnToBase) return map == ViewAfterBattle::MAP ? map : home;
    if (battle.IsForBaseTriggeredCombat || battle.IsClientBase) return ViewAfterBattle::BASE;
    return exit.IsReplay ? home : ViewAfterBattle::HOME_PLANET;
}

}  // namespace qd
