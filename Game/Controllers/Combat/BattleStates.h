#pragma once
#include "Game/Controllers/Combat/ArrivedState.h"

namespace qd {

class CombatBattleParticipantInfo;
class CombatController;

// Takes in what a state says of the battle as a whole: its phase and kind, who fights, who watches, its end. What it
// says of objects goes on to `BattleObjects`. Of states before the first complete one, only the end of the battle is
// taken in.
class BattleStates {
public:
    explicit BattleStates(CombatController& battle) : mBattle(battle) {}
    void ProcessState(const ArrivedState& state);
    // Whether the player's state describes an attacked base. Moving clouds, which belong to nobody, come in the same
    // field.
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
    int mWinner = 0;  // id of the first player who has won
};

}  // namespace qd
