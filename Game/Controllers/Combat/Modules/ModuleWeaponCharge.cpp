/*
 * Steps through the charging states as the weapon's fire status changes. `Begin` must come first,
 * because `Update` has no step that leads out of `NoWeapon`.
 */
#include "Game/Controllers/Combat/Modules/ModuleWeaponCharge.h"

namespace qd {

void ModuleWeaponCharge::Begin(ObjectController& module, const CombatComponentController& weapon) {
    constexpr float FRAMES = 90;  // the length of the animation for the charging
    const Context& definition = weapon.Node();
    float delay = 0;
    // `delayAfterFire` is read only if `delayBeforeFire` is missing. A delay of 4.5 gives a frame
    // speed of 0.05 and a sound delay of 4500.
    mPreFireDelay = !definition.TryGetValue("type.delayBeforeFire", delay)
        && definition.TryGetValue("type.delayAfterFire", delay);
    module.Node().SetItem("framespeed", delay / FRAMES);
    mWarmupSoundDelay = static_cast<int>(delay * 1000);
    Set(ChargingState::Normal);
}

void ModuleWeaponCharge::Update(CombatComponentController::FireStatus status) {
    using enum ChargingState;
    using enum CombatComponentController::FireStatus;
    // One call makes at most one step. The statuses `FS_BEFORE`, `FS_FIRE`, `FS_AFTER`,
    // `FS_BEFORE` lead from `Normal` through `FirstChargeUp`, `Charged` and `Ready` to
    // `ReadyChargeUp`.
    const ChargingState state = State();
    const bool isCharging = state == FirstChargeUp || state == ReadyChargeUp;
    if (state == Normal && (status == FS_BEFORE || !mPreFireDelay)) Set(FirstChargeUp);
    else if (isCharging && status == FS_FIRE) Set(Charged);
    else if ((state == Ready || state == Charged) && status == FS_BEFORE) Set(ReadyChargeUp);
    else if ((isCharging && status == FS_NONE) || (state == Charged && (status == FS_NONE || status == FS_AFTER)))
        Set(Ready);
}

}  // namespace qd
