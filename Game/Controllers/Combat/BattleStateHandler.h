#pragma once
#include "Game/Controllers/Combat/IncomingBattleState.h"

namespace qd {

class CombatBattleParticipantInfo;
class CombatController;

// Processes what a message from a battle's server says about the battle as a whole: its phase and kind, its
// participants and spectators, and its end. `BattleObjectUpdater` processes the rest. Until a message has described the
// whole battle, all messages are ignored, except one that ends the battle.
class BattleStateHandler {
public:
    explicit BattleStateHandler(CombatController& battle) : mBattle(battle) {}
    void ProcessState(const IncomingBattleState& state);
    // Whether this part of the message describes a player with an attacked base. If not, it describes moving clouds,
    // for which the server uses the same type.
    static bool IsLegitimateBaseState(const comms::PlayerState& player);
private:
    bool TakeEnd(const comms::BattleState& state);
    void DoBattleEnd(const comms::BattleState& state);
    void ShowWinnerToSpectator();
    void TakeWave(const comms::BattleState& state);
    void SetUp(const comms::BattleState& state);
    void CountObjects(const comms::BattleState& state);
    void TakeParticipants(const comms::BattleState& state);
    void TakeProgress(const comms::PlayerState& player);
    void TakeSpectators(const comms::BattleState& state);
    void TakePhase(const comms::BattleState& state);
    void CheckForAIFaction();
    CombatController& mBattle;
    int mWinner = 0;  // the id of the first winner that the server has sent
};

}  // namespace qd
