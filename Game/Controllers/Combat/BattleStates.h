#pragma once
#include "Game/Controllers/Combat/IncomingBattleState.h"

namespace qd {

class CombatBattleParticipantInfo;
class CombatController;

// Processes what a state says about the battle as a whole: its phase and kind, participants, spectators and end.
// `BattleObjects` processes the rest. Until the first complete state has arrived, only the end of the battle is
// processed.
class BattleStates {
public:
    explicit BattleStates(CombatController& battle) : mBattle(battle) {}
    void ProcessState(const IncomingBattleState& state);
    // Whether the player's state describes an attacked base. The server uses the same field for moving clouds, which
    // belong to nobody.
    static bool IsLegitimateBaseState(const comms::PlayerState& player);
private:
    bool TakeEnd(const comms::BattleState& state);
    void DoBattleEnd(const comms::BattleState& state);
    void TellWatcherWhoWon();
    void TakeWave(const comms::BattleState& state);
    void SetUp(const comms::BattleState& state);
    void CountObjects(const comms::BattleState& state);
    void TakeParticipants(const comms::BattleState& state);
    void TakeProgress(const comms::PlayerState& player);
    void TakeSpectators(const comms::BattleState& state);
    void TakePhase(const comms::BattleState& state);
    void CheckForAIFaction();
    CombatController& mBattle;
    int mWinner = 0;  // the id of the first player whom the server has named as a winner
};

}  // namespace qd
