// What the view of a battle is made with. It keeps its own copy.
#pragma once
#include "Lib/Core/Worker/Worker.h"

namespace qd {

struct CombatInitParams {
    bool IsTutorial = false;  // the scripted one
    std::string BattleId = {}, BattleUID = {};
    std::string BattleLocClientCoords = {};  // where on the map it is fought
    bool IsSpectator = false, IsBaseCombat = false;
    bool ReturnToBase = false;              // when it ends
    bool IsForBaseTriggeredCombat = false;  // there, too, when the player leaves early
    bool IsClientBase = false;              // the player's own is attacked
    int ReturnMap = -1;                     // else; -1: where the player has been
    Ref<Worker> ReturnWorker = nullptr;     // for the map to which it returns; null for what is usual
    int TestBattleSide = 0;
    std::string EncounterId = {};  // in place of a battle: an encounter that this fleet joins
    int FleetId = 0;
    std::string FleetEncounterId = {};
};

}  // namespace qd
