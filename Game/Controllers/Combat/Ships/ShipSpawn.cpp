/*
 * Follows a ship that another ship has created, from the server's message until it has finished
 * growing. UpdateFrom stores the data, and Update then goes from NONE through RUNNING to DONE and
 * raises an event at each change.
 */
#include "Game/Controllers/Combat/Ships/ShipSpawn.h"
#include "QDProto/BattleState.h"

namespace qd {

void ShipSpawn::UpdateFrom(const comms::ShipState& state) {
    state.spawnEffect.CopyTo(mShipSpawnEffect);
    if (state.spawnIdle.Specified()) {
        mShipSpawned = !state.isWaveSpawn;
        mShipIdleTime = state.spawnIdle;
    } else if (state.shipWasSpawned.Specified() && !mShipSpawned) {  // the ship was created some time ago
        mShipSpawned = state.shipWasSpawned;
        // Skips the growing, so Update raises neither event.
        mStep = Step::DONE;
    }
}

void ShipSpawn::TellParent(const comms::CombatEntityState& entity) {
    if (entity.spawnWarmTime > 0) OnOpening.Raise(entity.spawnWarmTime);
    if (entity.parentSpawnEffect.Specified() && entity.spawnIdle.Specified())
        OnParentShipPlaySpawnEffect.Raise(entity.parentSpawnEffect, entity.spawnIdle);
}

void ShipSpawn::Update(uint32_t step) {
    if (!mShipSpawned || mStep == Step::DONE) return;
    if (mStep == Step::NONE) {
        mStep = Step::RUNNING;
        mSpawnTimer = 0;
        return OnShipSpawned.Raise(mShipSpawnEffect);
    }
    mSpawnTimer += static_cast<float>(step) / 1000;
    // With an idle time of 2 seconds and steps of 500 ms, the fifth counted step (2.5) ends it.
    if (mSpawnTimer <= mShipIdleTime) return;
    mStep = Step::DONE;
    OnShipSpawnComplete.Raise();
}

}  // namespace qd
