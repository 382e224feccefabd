#pragma once
#include "Game/Controllers/Combat/ArrivedState.h"
#include "Game/Controllers/Combat/CombatStatus.h"
#include "Game/Controllers/Combat/CombatWorldPositionable.h"
#include "Game/Controllers/Combat/Fittings.h"
#include "Game/Controllers/Combat/Ships/ShipAbilities.h"
#include "Game/Controllers/Combat/Ships/ShipCharges.h"
#include "Game/Controllers/Combat/Ships/ShipGear.h"
#include "Game/Controllers/Combat/Ships/ShipSpawn.h"
#include "Game/Controllers/Combat/Ships/ShipTriggers.h"
#include "Game/Controllers/Combat/Ships/ShipVitals.h"
#include "Game/Controllers/Combat/Ships/ShipWarp.h"

namespace qd {

// One ship of a battle. Its parts below do the work. Each takes what concerns it from the server's states, some of it
// at once (`TakeIn`), the rest when the player is to see it (`Execute`), and is updated each frame. Any event may
// dispose the battle.
class CombatShipController : public CombatWorldPositionable {
public:
    using MovementStatus = comms::ShipState::MovementStatus;
    static constexpr std::string_view KIND = "CombatShip", AGGRO_TRIGGERED_ACTION_STATE = "AGGRO_TRIGGERED";

    // ---- Its parts ----

    ShipVitals Vitals{*this};                         // health, shield, death
    ShipWarp Warp{*this};                             // how it comes to the battle
    ShipSpawn Spawn;                                  // how it appears if another ship has made it
    ShipStatus Status{*this};                         // icons
    Fittings* Fitted() override { return &mFitted; }  // weapons and all else in its slots
    ShipGear Gear{*this};                             // range, skin and life steal, which follow from the parts
    ShipTriggers Triggers{*this};                     // effects of parts that something triggers for some seconds
    ShipAbilities Abilities{*this};                   // what its player can switch on
    ShipPrimeShift PrimeShift{*this};
    ShipPhaseScreen PhaseScreen{*this};

    // ---- What it is ----

    struct Ownership {
        int Participant = -1;  // its slot in the battle
        bool IsPlayerOwnShip = false;
        int VoiceActor = 1;
        std::vector<comms::CombatModifier> Modifiers = {};  // their icons are shown once the battle has begun
    };
    Ownership Owner;
    int GroupIndex = -1;
    MovementStatus Movement() const { return mMovementStatus; }
    // per second, between the last positions that the server told
    const Vector2& Velocity() const { return mVelocity; }
    const std::string& TutorialTag() const { return mTutorialTag.empty() ? Id() : mTutorialTag; }
    float AggroRadius() const { return mAggroRadius; }
    bool IsShipIdle() const { return mAggroIdle; }  // it attacks nobody yet
    float CarrierBoostRange() const { return mCarrierBoostRange; }
    bool IsSpawnerShip() const { return mIsSpawnerShip; }
    Mirrored<bool> IsPlayerSpawnShip{*this, "playerSpawnShip"};
    Mirrored<int> SpawnShipMode{*this, "spawnShipMode"};

    bool HasAudioProperty(std::string_view key, std::string_view value) const override;

    // ---- For the battle ----

    void InitWorldPositionable(const comms::ShipState& first, const comms::PhaseScreen* fleetScreen);
    void ProcessState(
        const ArrivedState& arrived, const comms::ShipState& state, const comms::PhaseScreen* fleetScreen);
    void Update(const BattleFrame& frame) override;
    void Dispose() override;

    Event<> OnAggroRadiusUpdated;
    Event<bool> OnAggroIdleUpdated;
private:
    friend class ShipWarp;
    struct QueuedShipState {
        Ref<const comms::ShipState> State;
        const comms::PhaseScreen* FleetScreen;  // a part of the same state of the battle, or null
        uint32_t Due;
    };
    void TakeMovement(const comms::ShipState& state, uint32_t due);
    void TakeAggro(const comms::CombatEntityState& entity);
    void ExecuteDueStates(uint32_t time);

    Fittings mFitted{*this};
    std::vector<QueuedShipState> mQueuedShipStates;  // the oldest first
    MovementStatus mMovementStatus = MovementStatus::NONE;
    Vector2 mVelocity{0};
    std::string mTutorialTag;
    float mAggroRadius = 0, mCarrierBoostRange = 0;
    bool mAggroIdle = false, mIsSpawnerShip = false;
};

}  // namespace qd
