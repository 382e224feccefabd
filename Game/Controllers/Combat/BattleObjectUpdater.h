#pragma once
#include "Game/Controllers/Combat/IncomingBattleState.h"
#include <set>

namespace qd {

class CombatController;
class CombatObjectController;
class CombatShipController;
struct NewObject;

// Processes the server's messages about a battle, for all ships, buildings, weapons and shots. Creates an object when a
// message first contains it, and passes each object its part of every message. An object that can't be created or read
// is skipped and logged once.
class BattleObjectUpdater {
public:
    explicit BattleObjectUpdater(CombatController& battle) : mBattle(battle) {}
    void ProcessPlayerStates(const IncomingBattleState& state);
    // Skips shots that hit at or before this server time, as the player would see them too late.
    void SkipProjectilesUntil(uint32_t serverTime) { mSkipProjectilesTime = serverTime; }
    void Clear() { mVoiceActorCounter = 1; }
private:
    template <class List, class Take> void ForEach(const List& list, Take take);
    uint32_t SideOf(const comms::PlayerState& player) const;
    CombatObjectController* CreateCombatEntity(const NewObject& object);
    void ProcessFleetStates(const IncomingBattleState& state, const comms::PlayerState& player);
    void ProcessShipState(
        const IncomingBattleState& arrived, const comms::PlayerState& player, const comms::ShipState& state);
    CombatShipController* CreateShip(const comms::PlayerState& player, const comms::ShipState& state);
    void ProcessModuleState(const comms::PlayerState& player, const comms::ModuleState& state);
    void ProcessWall(const comms::BarrierConnection& wall);
    void ProcessStrikerState(
        const IncomingBattleState& arrived, const comms::PlayerState& player, const comms::StrikersState& state);
    void ProcessBeamState(
        const IncomingBattleState& arrived, const comms::PlayerState& player, const comms::BeamState& state);
    void ProcessProjectileState(const comms::PlayerState& player, const comms::ProjectileState& state);
    int NextVoiceActor(const CombatShipController& ship);
    void Report(std::string_view problem);
    CombatController& mBattle;
    int mRound = 0;  // the round of the battle in which the server's message came; a restart begins a new round
    int mVoiceActorCounter = 1;  // the voice of the player's next ship: 1 to 6 in turn
    uint32_t mSkipProjectilesTime = 0;
    std::set<std::string, std::less<>> mReported;
};

}  // namespace qd
