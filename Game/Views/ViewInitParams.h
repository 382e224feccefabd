// What the view of a battle is made with. It keeps its own copy.
#pragma once
#include "Lib/Core/Worker/Worker.h"

namespace qd {

struct CombatInitParams {
    bool IsTutorial = false;  // the scripted one
    std::string BattleId = {}, BattleUID = {};
    std::string BattleLocClientCoords = {};  // where on the map it is fought
    bool IsSpectator = false, IsBaseCombat = false;
    bool ReturnToBase = false;              // when the battle ends
    bool IsForBaseTriggeredCombat = false;  // returns to the base also when the player leaves early
    bool IsClientBase = false;              // the attacked base is the player's own
    int ReturnMap = -1;                     // to which it returns if not to the base; -1: where the player has been
    Ref<Worker> ReturnWorker = nullptr;     // for the map to which it returns; null for what is usual
    int TestBattleSide = 0;
    std::string EncounterId = {};  // in place of a battle: an encounter that this fleet joins
    int FleetId = 0;
    std::string FleetEncounterId = {};
};

}  // namespace qd
