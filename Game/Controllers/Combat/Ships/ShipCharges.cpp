/*
 * Copies the server's values for a ship's prime shift and phase screen into fields that are shown
 * in the ship's data. A value that a message leaves out keeps its last known state. The prime
 * shift changes only when a message comes. The phase screen also has a charge that Update moves on
 * each frame, so that the bar keeps changing between messages.
 */
#include "Game/Controllers/Combat/Ships/ShipCharges.h"
#include "Game/Controllers/Combat/BattleEnums.h"
#include "QDProto/BattleState.h"

namespace qd {

template <class Field, class T> static void CopyTo(const Field& field, Mirrored<T>& shown) {
    if (field.Specified()) shown.Set(static_cast<T>(*field));
}

// ---- Prime shift ----

float ShipPrimeShift::ChargeRate() const { return mChargeRate.Get() > 0 ? mChargeRate.Get() : -mDrainRate.Get(); }

void ShipPrimeShift::UpdateFrom(const comms::CombatEntityState& entity) {
    if (!entity.primeShift) return;
    const comms::PrimeShift& state = *entity.primeShift;
    // Until the ship has a prime shift, a threshold of 0 or less is ignored. Later messages are
    // taken whatever their threshold is.
    if (!mIsThere && state.triggerThreshold <= 0) return;
    // Runs once, before the values are copied. If it came later, the zeros would replace what this
    // message has just brought.
    if (!std::exchange(mIsThere, true))
        mShip.Write({{"enabled", 0}, {"triggerThreshold", 0.f}, {"currentCharge", 0.f}, {"chargeRate", 0.f},
            {"atkTimer", 0.f}, {"defTimer", 0.f}, {"drainRate", 0.f}, {"drainTimer", 0.f}, {"hasPrimeShift", 1}});
    CopyTo(state.active, mEnabled);
    CopyTo(state.triggerThreshold, mTriggerThreshold);
    CopyTo(state.chargeRateAtkTimer, mAttackTimer);
    CopyTo(state.chargeRateDefTimer, mDefenseTimer);
    CopyTo(state.drainRateTimer, mDrainTimer);
    CopyTo(state.chargeRate, mChargeRate);
    CopyTo(state.drainRate, mDrainRate);
    CopyTo(state.currentCharge, mCurrentCharge);
}

// ---- Phase screen ----

ShipPhaseScreen::Bar ShipPhaseScreen::GetPhaseBarRatio() const {
    // With an initial maximum of 200, a health of 50, a present maximum of 150 and a base charge
    // of 100, the bar is 0.25, 0.75 and 0.5. Without a screen, the maximum is 0, and an empty bar
    // avoids the division.
    const float full = mInitialHealthMax.Get();
    return full > 0 ? Bar{mHealth.Get() / full, mHealthMax.Get() / full, mCurrentBaseCharge / full} : Bar();
}

void ShipPhaseScreen::UpdateFrom(
    const comms::CombatEntityState& entity, const comms::PhaseScreen* fleetScreen, ShieldState shield, uint32_t due) {
    // some messages contain `forceOutOfPhase`, but no other value of the phase screen
    entity.forceOutOfPhase.CopyTo(mForceOutOfPhase);
    if (!entity.shieldType.Specified() && !HasPhaseScreen()) return;
    const bool hasScreen = shield == ShieldState::PhaseScreen;
    mHasScreen.Set(hasScreen);
    // The ship's own screen goes before the fleet's.
    const comms::PhaseScreen* screen = entity.phaseScreen ? &*entity.phaseScreen : fleetScreen;
    if (!hasScreen || !screen) return;
    if (!HasPhaseScreen()) {
        const bool isWhole = screen->active.Specified() && screen->chargeSpeed.Specified() && screen->health.Specified()
            && screen->maxHealth.Specified();
        // The first state must be complete, because there are no older values to fill its gaps.
        // Once the initial maximum is set, HasPhaseScreen() is true, and partial states are
        // accepted.
        if (!isWhole || !screen->initialMaxHealth.Specified()) return;
        mInitialHealthMax.Set(static_cast<float>(screen->initialMaxHealth));
        mHealthMax.Set(mInitialHealthMax.Get());
        mCharge.Init(0, screen->chargeSpeed, static_cast<float>(due), mHealthMax.Get());
    }
    TakeScreen(*screen, due);
}

void ShipPhaseScreen::TakeScreen(const comms::PhaseScreen& screen, uint32_t due) {
    CopyTo(screen.maxHealth, mHealthMax);
    CopyTo(screen.active, mEnabled);
    if (screen.chargeSpeed.Specified()) mCharge.SetSpeed(screen.chargeSpeed);
    // Must come after the maximum, the active flag and the speed, since it reads all three.
    AimCharge();
    if (screen.health.Specified()) mCharge.SyncValue(screen.health, static_cast<float>(due));
    screen.currentBaseCharge.CopyTo(mCurrentBaseCharge);
    mHealth.Set(mCharge.GetValue());
}

// Lets the charge change towards 0 or its maximum, and computes how long that takes.
void ShipPhaseScreen::AimCharge() {
    // With a speed of -10 and a health of 30, an enabled screen aims at 0 and needs 3 seconds.
    // With a speed of 10, a disabled one with 30 of 100 needs 7. In other cases, the old target
    // and countdown stay.
    const float speed = mCharge.GetSpeed();
    const bool isDraining = speed < 0 && (mEnabled.Get() || mForceOutOfPhase),
               isCharging = speed > 0 && !mEnabled.Get();
    if (!isDraining && !isCharging) return;
    mCharge.SetTargetValue(isDraining ? 0 : mHealthMax.Get());
    mPhaseSwitchCountdown = (isDraining ? mHealth.Get() : mHealthMax.Get() - mHealth.Get()) / std::abs(speed);
}

void ShipPhaseScreen::Update(uint32_t step) {
    if (!HasPhaseScreen()) return;
    mCharge.UpdateTime(static_cast<float>(step));
    mHealth.Set(mCharge.GetValue());
}

}  // namespace qd
