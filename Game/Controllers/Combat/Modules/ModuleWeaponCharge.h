#pragma once
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Controllers/Mirrored.h"

namespace qd {

// How far a building's weapon has charged for its next shot. The building's view shows this.
class ModuleWeaponCharge {
public:
    enum class ChargingState { NoWeapon = -1, Normal, FirstChargeUp = 2, Ready, ReadyChargeUp, Charged };
    explicit ModuleWeaponCharge(ObjectController& module)
        : mState(module, "charging", static_cast<int>(ChargingState::NoWeapon)) {}
    ChargingState State() const { return static_cast<ChargingState>(mState.Get()); }
    void Begin(ObjectController& module, const CombatComponentController& weapon);
    void Update(CombatComponentController::FireStatus status);
    int WarmupSoundDelay() const { return mWarmupSoundDelay; }  // how long the weapon charges, in milliseconds
private:
    void Set(ChargingState state) { mState.Set(static_cast<int>(state)); }
    Mirrored<int> mState;
    // True: the first charge begins with the status `FS_BEFORE`. False: it begins with the weapon's first status of any
    // kind.
    bool mPreFireDelay = false;
    int mWarmupSoundDelay = 0;
};

}  // namespace qd
