/*
 * Decides from the battle's parameters and the way it ended whether the player goes to the base,
 * the home planet or the map.
 */
#include "Game/Session/WayBack.h"
#include "Game/Views/ViewInitParams.h"

namespace qd {

WayBack FindWayBack(const CombatInitParams& battle, const BattleExit& exit) {
    constexpr int FIRST_MAP = 100;
    const WayBack map = exit.MapId >= FIRST_MAP ? WayBack::MAP : WayBack::BASE;
    if (!exit.IsForced) {
        if (!exit.HasResult) return map;
        if (exit.IsBaseHit) return WayBack::BASE;
        // A return worker overrides `ReturnToBase`: from map 100 the way then leads back to the
        // map, from map 99 to the base.
        return battle.ReturnToBase && !battle.ReturnWorker ? WayBack::BASE : map;
    }
    // the player isn't led into a base under attack
    const WayBack home = exit.IsBaseInCombat ? WayBack::HOME_PLANET : WayBack::BASE;
    if (!battle.ReturnToBase) return map == WayBack::MAP ? map : home;
    if (battle.IsForBaseTriggeredCombat || battle.IsClientBase) return WayBack::BASE;
    return exit.IsReplay ? home : WayBack::HOME_PLANET;
}

}  // namespace qd
