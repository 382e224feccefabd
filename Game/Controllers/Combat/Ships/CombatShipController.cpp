/*
 * Splits each server message about a ship into values that are used on arrival and values that
 * wait until the player sees that moment. `ProcessState` updates parts, aggro and the movement
 * target at once and queues the message with its `ShowAt`; `Update` later executes the queued
 * messages that are due and then moves the ship towards its target. Dead and arriving ships take
 * shorter paths that queue nothing. Handlers may dispose the battle during many of these steps,
 * which is why `IsDisposed` is asked so often.
 */
#include "Game/Controllers/Combat/Ships/CombatShipController.h"

namespace qd {

// This has to run before the first `ProcessState`, which may set `hasAbility` to 1; a later call
// would put it back to 0.
void CombatShipController::InitWorldPositionable(const comms::ShipState& first, const comms::PhaseScreen* fleetScreen) {
    Place({float{first.x}, float{first.y}}, first.rotation);
    Vitals.Init(*first.entity, fleetScreen);
    Write({{"hasWeapon", 0}, {"hasAbility", 0}});
}

void CombatShipController::Dispose() {
    mQueuedShipStates.clear();
    Warp.Dispose();
    mFitted.Dispose();
    CombatWorldPositionable::Dispose();
}

// ---- New battle states ----

void CombatShipController::ProcessState(
    const IncomingBattleState& arrived, const comms::ShipState& state, const comms::PhaseScreen* fleetScreen) {
    const comms::CombatEntityState& entity = *state.entity;
    // The maximum health is read before the early returns below, so dead and arriving ships get it
    // too.
    Vitals.TakeMaxHealth(entity);
    if (state.spawnMode.Specified()) SpawnShipMode.Set(state.spawnMode == 1);
    if (state.isPlayerSpawn.Specified()) IsPlayerSpawnShip.Set(state.isPlayerSpawn);
    state.isSpawner.CopyTo(mIsSpawnerShip);
    Spawn.UpdateFrom(state);
    if (Vitals.IsDead()) {  // players who join late also get the ships that were destroyed before
        // For a dead ship, only a message with a type is of use, as it tells which ship and parts
        // to set up. Other messages end here.
        if (!entity.typeId.Specified()) return;
        entity.groupIndex.CopyTo(GroupIndex);
        mFitted.UpdateFrom(entity);
        return IsDisposed() ? void() : PartStats.UpdateFrom(entity);
    }
    if (Warp.IsWrapping()) {
        // The player still sees the ship arrive, but on the server it may already move on.
        state.movement.CopyTo(mMovementStatus);
        if (mMovementStatus != MovementStatus::WARPING && state.x.Specified() && state.y.Specified())
            mTarget.Position = {float{state.x}, float{state.y}};
        // The server sends the following values only once, so they are read even while the ship arrives. It sends the
        // other values again later.
        TakeAggro(entity);
        Status.TakeBuffs(entity);
        entity.groupIndex.CopyTo(GroupIndex);
        Abilities.UpdateFrom(entity, arrived.ShowAt);
        // A message that comes during the arrival isn't queued, so `ExecuteDueStates` never sees
        // it. That is why the buffs are taken directly above, while they otherwise wait for
        // `ShowAt`.
        return Warp.UpdateFrom(entity);
    }

    // `ExecuteDueStates` looks only at the front of the queue, so messages must arrive in the
    // order of their `ShowAt`. An entry with a later time would hold back those behind it.
    mQueuedShipStates.push_back({arrived.Keep(state), fleetScreen, arrived.ShowAt});
    Spawn.TellParent(entity);
    entity.groupIndex.CopyTo(GroupIndex);
    state.tag.CopyTo(mTutorialTag);
    entity.carrierBoostRange.CopyTo(mCarrierBoostRange);
    mFitted.UpdateFrom(entity);
    if (IsDisposed()) return;
    PartStats.UpdateFrom(entity);
    TakeAggro(entity);
    Vitals.UpdateFrom(entity);
    PrimeShift.UpdateFrom(entity);
    // `Vitals` has to be updated before this, because the phase screen is given the shield type
    // that `Vitals` has just taken.
    PhaseScreen.UpdateFrom(entity, fleetScreen, Vitals.CurrentShieldType(), arrived.ShowAt);
    Abilities.UpdateFrom(entity, arrived.ShowAt);
    if (!IsDisposed()) TakeMovement(state, arrived.ShowAt);
}

void CombatShipController::TakeAggro(const comms::CombatEntityState& entity) {
    constexpr float SECONDS = 3;
    entity.aggroRadius.CopyTo(mAggroRadius);
    if (entity.aggroRadius.Specified()) OnAggroRadiusUpdated.Raise();
    if (!entity.aggroIdle.CopyTo(mAggroIdle)) return;
    if (!mAggroIdle) Status.Set(AGGRO_TRIGGERED_ACTION_STATE, SECONDS);
    OnAggroIdleUpdated.Raise(mAggroIdle);
}

void CombatShipController::TakeMovement(const comms::ShipState& state, uint32_t due) {
    constexpr float SECONDS = 0.2f;  // seconds between two messages about the battle
    const bool hasMoved = state.movement.CopyTo(mMovementStatus);
    // The status can still be `WARPING` from an earlier message. A new warp begins only if this message contains one of
    // these two values.
    const bool isNewWarp = state.movement.Specified() || state.warpTime.Specified();
    // A new warp takes over the whole movement, so the target and velocity below stay untouched.
    if (mMovementStatus == MovementStatus::WARPING && isNewWarp) return Warp.InitWorldWarp(state, due);
    const bool hasTurned = state.rotation.CopyTo(mTarget.Rotation);
    if (state.rotation.Specified()) mTarget.RotationTime = due;
    if (state.x.Specified() && state.y.Specified()) {
        const Vector2 position{float{state.x}, float{state.y}};
        // The velocity needs the old target, so it is computed before the target is replaced. A
        // step from 100 to 110 gives 50 units per second. A message without a position keeps the
        // last velocity.
        mVelocity = (position - mTarget.Position) / SECONDS;
        mTarget.Position = position;
    }
    // The time advances even without a new position, so the ship is then expected at its old
    // target at the new time.
    mTarget.PositionTime = due;
    if (hasMoved && mMovementStatus == MovementStatus::NONE) OnMessageForViewRecieved(MessageForView::MoveStop);
    else if (hasMoved && mMovementStatus == MovementStatus::MOVING) OnMessageForViewRecieved(MessageForView::MoveStart);
    else if (!hasMoved && hasTurned) OnMessageForViewRecieved(MessageForView::MoveTurn);
}

// ---- Update of each frame ----

void CombatShipController::ExecuteDueStates(uint32_t time) {
    // One frame may execute several messages: at time 1000, those for 900 and 1000 run in order,
    // and one for 1100 waits.
    while (!mQueuedShipStates.empty() && mQueuedShipStates.front().ShowAt <= time && !Vitals.IsDead()) {
        // The entry leaves the queue before its values are executed, because a handler may dispose
        // the ship and clear the queue. `next` keeps the message in memory meanwhile.
        const QueuedShipState next = std::move(mQueuedShipStates.front());
        mQueuedShipStates.erase(mQueuedShipStates.begin());
        Vitals.Execute(*next.State->entity, next.FleetScreen);
        // Once the ship is dead, messages still waiting are dropped, and this one's buffs,
        // triggers and effects are skipped.
        if (Vitals.IsDead() || IsDisposed()) return mQueuedShipStates.clear();
        Status.TakeBuffs(*next.State->entity);
        Triggers.Execute(*next.State->entity);
        Status.TakeEffects(*next.State->entity);
    }
}

void CombatShipController::Update(const BattleFrame& frame) {
    if (Vitals.IsDead()) return;
    ExecuteDueStates(frame.Time);
    Spawn.Update(frame.Step);
    if (Warp.IsWrapping()) Warp.Update(frame);
    else Interpolate(frame);
    mFitted.Update(frame);
    if (!IsDisposed()) Status.Update(frame.Step);
    if (!IsDisposed()) Triggers.Update(frame.Step);
    // Before the battle has begun, the phase screen and the abilities stand still, although queued
    // messages and movement already run.
    if (frame.HasBegun && !IsDisposed()) {
        PhaseScreen.Update(frame.Step);
        if (!Vitals.HasEscaped()) Abilities.Update(frame.Step);
    }
    if (!IsDisposed()) CombatWorldPositionable::Update(frame);
}

bool CombatShipController::HasAudioProperty(std::string_view key, std::string_view value) const {
    if (key == "voiceactor") return ToText(Owner.VoiceActor) == value;
    // These keys are looked up in the ship's definition under `type.`; `sizeCategory`, for
    // example, is read from `type.sizeCategory`.
    if (key == "sizeCategory" || key == "type" || key == "voiceType")
        return Node().GetValueOrElse("type." + std::string(key), "") == value;
    return CombatWorldPositionable::HasAudioProperty(key, value);
}

}  // namespace qd
