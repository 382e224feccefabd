#pragma once
#include "Game/Controllers/Mirrored.h"
#include "Lib/Core/Math/InterpolatedValue.h"
#include "QDProto/Forward.h"

namespace qd {

enum class ShieldState;

// Prime shift: a charge that grows while the ship fights. When it is full, the ship becomes stronger until the charge
// is used up.
class ShipPrimeShift {
public:
    explicit ShipPrimeShift(ObjectController& ship) : mShip(ship) {}
    bool HasPrimeShiftComponent() const { return mIsThere; }
    bool IsPrimeShiftEnable() const { return mEnabled.Get(); }
    float CurrentCharge() const { return mCurrentCharge.Get(); }
    float TriggerThreshold() const { return mTriggerThreshold.Get(); }
    float ChargeRate() const;  // per second; less than 0 while the charge is being used up
    void UpdateFrom(const comms::CombatEntityState& entity);
private:
    ObjectController& mShip;
    bool mIsThere = false;
    Mirrored<bool> mEnabled{mShip, "primeShift.enabled"};
    Mirrored<float> mTriggerThreshold{mShip, "primeShift.triggerThreshold"},
        mCurrentCharge{mShip, "primeShift.currentCharge"};
    Mirrored<float> mChargeRate{mShip, "primeShift.chargeRate"}, mDrainRate{mShip, "primeShift.drainRate"};
    Mirrored<float> mAttackTimer{mShip, "primeShift.atkTimer"}, mDefenseTimer{mShip, "primeShift.defTimer"},
        mDrainTimer{mShip, "primeShift.drainTimer"};
};

// A phase screen: a shield that works until its charge is used up. Then it is off while it charges again.
class ShipPhaseScreen {
public:
    explicit ShipPhaseScreen(ObjectController& ship)
        : mHasScreen(ship, "hasPhaseScreen"), mEnabled(ship, "phaseScreen.enabled"),
          mHealth(ship, "phaseScreen.health"), mHealthMax(ship, "phaseScreen.healthMax"),
          mInitialHealthMax(ship, "phaseScreen.initialHealthMax") {}
    bool HasPhaseScreen() const { return mInitialHealthMax.Get() > 0; }
    bool IsPhaseScreenEnabled() const { return mEnabled.Get() && !mForceOutOfPhase; }
    float GetPhaseSwitchCountDown() const { return mPhaseSwitchCountdown; }  // seconds; -1: not known
    // The values of the screen's bar, as shares of the charge that a new screen can hold. `Charge` is the present
    // charge, and `Base` is the highest charge that is possible now. From `Charge` to `Buffer`, the bar has another
    // colour.
    struct Bar {
        float Charge = 0, Base = 0, Buffer = 0;
    };
    Bar GetPhaseBarRatio() const;
    void UpdateFrom(const comms::CombatEntityState& entity, const comms::PhaseScreen* fleetScreen, ShieldState shield,
        uint32_t due);
    void Update(uint32_t step);
private:
    void TakeScreen(const comms::PhaseScreen& screen, uint32_t due);
    void AimCharge();
    Mirrored<bool> mHasScreen, mEnabled;
    Mirrored<float> mHealth, mHealthMax, mInitialHealthMax;
    bool mForceOutOfPhase = false;
    float mPhaseSwitchCountdown = -1, mCurrentBaseCharge = 0;
    InterpolatedValue mCharge{0, 0, 0, 0};
};

}  // namespace qd
