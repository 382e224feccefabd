#pragma once
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Controllers/Mirrored.h"

namespace qd {

// How far a building's weapon is with its next shot, for the building's picture.
class ModuleCharge {
public:
    enum class ChargingState { NoWeapon = -1, Normal, FirstChargeUp = 2, Ready, ReadyChargeUp, Charged };
    explicit ModuleCharge(ObjectController& module)
        : mState(module, "charging", static_cast<int>(ChargingState::NoWeapon)) {}
    ChargingState State() const { return static_cast<ChargingState>(mState.Get()); }
    void Begin(ObjectController& module, const CombatComponentController& weapon);
    void Update(CombatComponentController::FireStatus status);  // the weapon's new one
    int WarmupSoundDelay() const { return mWarmupSoundDelay; }  // milliseconds
private:
    void Set(ChargingState state) { mState.Set(static_cast<int>(state)); }
    Mirrored<int> mState;
    bool mPreFireDelay = false;  // it charges before a shot only, not after the one before
    int mWarmupSoundDelay = 0;
};

}  // namespace qd
