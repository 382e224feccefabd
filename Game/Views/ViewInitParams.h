// What the view of a battle is made with. It keeps its own copy.
#pragma once
#include "Lib/Core/Worker/Worker.h"

namespace qd {

struct CombatInitParams {
    bool IsTutorial = false;  // the scripted battle of the first lessons
    std::string BattleId = {}, BattleUID = {};
    std::string BattleLocClientCoords = {};  // where on the map it is fought
    bool IsSpectator = false, IsBaseCombat = false;
    bool ReturnToBase = false;              // goes to the base when the battle ends
    bool IsForBaseTriggeredCombat = false;  // returns to the base also when the player leaves early
    bool IsClientBase = false;              // the attacked base is the player's own
    // the map that is shown after the battle, if not the base; -1: the one that the player came from
    int ReturnMap = -1;
    Ref<Worker> ReturnWorker = nullptr;  // what happens once that map is shown; null for what is usual
    int TestBattleSide = 0;
    std::string EncounterId = {};  // in place of a battle: an encounter that this fleet joins
    int FleetId = 0;
    std::string FleetEncounterId = {};
};

}  // namespace qd
