// The parameters of a battle's view, which keeps a copy of them.
#pragma once
#include "Lib/Core/Worker/Worker.h"

namespace qd {

struct CombatInitParams {
    bool IsTutorial = false;  // the scripted battle of the first lessons
    std::string BattleId = {}, BattleUID = {};
    std::string BattleLocClientCoords = {};  // the place of the battle on the map
    bool IsSpectator = false, IsBaseCombat = false;
    bool ReturnToBase = false;
    // whether `ReturnToBase` also applies if the player leaves before the end of the battle
    bool IsForBaseTriggeredCombat = false;
    bool IsClientBase = false;  // whether the attacked base is the player's own
    // the map that is shown after the battle if the player doesn't return to the base; -1 for the last one that they
    // saw
    int ReturnMap = -1;
    Ref<Worker> ReturnWorker = nullptr;  // runs once that map is shown; null for the map's `DefaultSwitchWorker`
    int TestBattleSide = 0;
    std::string EncounterId = {};  // another id of the battle, for battles without a `BattleId`
    int FleetId = 0;               // the player's fleet in the battle; 0 if there is none
    std::string FleetEncounterId = {};
};

}  // namespace qd
