#pragma once
#include "Game/Controllers/Combat/CombatStatus.h"
#include "Game/Controllers/Combat/CombatWorldPositionable.h"
#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/IncomingBattleState.h"
#include "Game/Controllers/Combat/Ships/ShipAbilities.h"
#include "Game/Controllers/Combat/Ships/ShipCharges.h"
#include "Game/Controllers/Combat/Ships/ShipSpawn.h"
#include "Game/Controllers/Combat/Ships/ShipStatsFromParts.h"
#include "Game/Controllers/Combat/Ships/ShipTriggeredEffects.h"
#include "Game/Controllers/Combat/Ships/ShipVitals.h"
#include "Game/Controllers/Combat/Ships/ShipWarp.h"

namespace qd {

// One ship of a battle. Its parts, such as `Vitals`, process the values that the server sends about the ship. They take
// some values at once, in `UpdateFrom`. They take the others in `Execute`, when the player sees the moment to which the
// values belong. Any event handler may dispose the battle.
class CombatShipController : public CombatWorldPositionable {
public:
    using MovementStatus = comms::ShipState::MovementStatus;
    static constexpr std::string_view KIND = "CombatShip", AGGRO_TRIGGERED_ACTION_STATE = "AGGRO_TRIGGERED";

    // ---- Parts ----

    ShipVitals Vitals{*this};
    ShipWarp Warp{*this};
    ShipSpawn Spawn;  // how the ship appears if another ship has created it
    ShipStatus Status{*this};
    FittedParts* Fitted() override { return &mFitted; }
    ShipStatsFromParts PartStats{*this};   // what the ship's parts mean for the whole ship, such as its range
    ShipTriggeredEffects Triggers{*this};  // what some parts do for a few seconds after something has triggered them
    ShipAbilities Abilities{*this};
    ShipPrimeShift PrimeShift{*this};
    ShipPhaseScreen PhaseScreen{*this};

    // ---- Properties ----

    struct Ownership {
        int Participant = -1;  // the owner's slot in `BattleParticipants`
        bool IsPlayerOwnShip = false;
        int VoiceActor = 1;
        // What strengthens or weakens the owner's ships from the beginning of the battle. The ships show icons for it.
        std::vector<comms::CombatModifier> Modifiers = {};
    };
    Ownership Owner;
    int GroupIndex = -1;
    MovementStatus Movement() const { return mMovementStatus; }
    // Units per second, from the last two positions that the server has sent.
    const Vector2& Velocity() const { return mVelocity; }
    const std::string& TutorialTag() const { return mTutorialTag.empty() ? Id() : mTutorialTag; }
    float AggroRadius() const { return mAggroRadius; }
    bool IsShipIdle() const { return mAggroIdle; }  // the ship doesn't attack anyone yet
    float CarrierBoostRange() const { return mCarrierBoostRange; }
    bool IsSpawnerShip() const { return mIsSpawnerShip; }
    Mirrored<bool> IsPlayerSpawnShip{*this, "playerSpawnShip"};
    Mirrored<int> SpawnShipMode{*this, "spawnShipMode"};

    bool HasAudioProperty(std::string_view key, std::string_view value) const override;

    // ---- For the battle ----

    void InitWorldPositionable(const comms::ShipState& first, const comms::PhaseScreen* fleetScreen);
    void ProcessState(
        const IncomingBattleState& arrived, const comms::ShipState& state, const comms::PhaseScreen* fleetScreen);
    void Update(const BattleFrame& frame) override;
    void Dispose() override;

    Event<> OnAggroRadiusUpdated;
    Event<bool> OnAggroIdleUpdated;
private:
    friend class ShipWarp;
    struct QueuedShipState {
        Ref<const comms::ShipState> State;
        const comms::PhaseScreen* FleetScreen;  // the fleet's second shield, or null; `State` keeps it in memory
        uint32_t ShowAt;
    };
    void TakeMovement(const comms::ShipState& state, uint32_t due);
    void TakeAggro(const comms::CombatEntityState& entity);
    void ExecuteDueStates(uint32_t time);

    FittedParts mFitted{*this};
    std::vector<QueuedShipState> mQueuedShipStates;
    MovementStatus mMovementStatus = MovementStatus::NONE;
    Vector2 mVelocity{0};
    std::string mTutorialTag;
    float mAggroRadius = 0, mCarrierBoostRange = 0;
    bool mAggroIdle = false, mIsSpawnerShip = false;
};

}  // namespace qd
