#include "Game/Entity/Combat/ShipUnfoldAnimation.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/GfxDisplay3D.h"

namespace qd {

// Whether a target is so near that the ship's model has to show its open form, ready to fight. Targets are enemy ships
// and buildings that can be attacked.
bool ShipUnfoldAnimation::HasTarget(const CombatShipController& ship) const {
    constexpr float CELL = 100;
    const Ref<CombatController> battle = ship.CombatObjectController::Controller();
    if (!battle) return false;
    const float reach = ship.Node().GetValueOrElse("type.collisionRadius", 0.f) + ship.PartStats.GetMaxWeaponRange(),
                range = std::max(reach, static_cast<float>(ship.PartStats.SpawnerRange()))
        * mLook.TriggerDistanceMultiplier;
    const auto isNear = [&](const Vector2& place) { return distance(place, ship.Position()) <= range; };
    return std::ranges::any_of(battle->Ships(), [&](const auto& other) {
        return other->IsFriendlySide() != ship.IsFriendlySide() && !other->Vitals.IsDead()
            && !other->Vitals.HasEscaped() && isNear(other->Position());
    }) || std::ranges::any_of(battle->Modules(), [&](const auto& module) {
        return !module->IsField() && !module->Vitals.IsDead()
            && isNear((module->GridPos() + module->GridSize() / 2.f) * CELL);
    });
}

std::string_view ShipUnfoldAnimation::Update(
    GfxDisplay3D& model, const CombatShipController& ship, float thrust, float dt) {
    // While the ship makes another ship, the animation lasts until that ship is finished.
    const float usual = mIsOpen ? mLook.SpawnActiveAnimationDuration : mLook.SpawnInactiveAnimationDuration,
                speed = TimeManager::TimeScale * (mDuration > 0 ? usual / mDuration : 1);
    if (std::exchange(mSpeed, speed) != speed) model.SetAnimationSpeed(speed);
    mTimeLeft -= dt;
    if (!model.HasAnimationTriggers()) return {};
    if (!model.Visible()) {
        mShallOpen = mIsOpen = false;
        return {};
    }
    if (TimeManager::TimeFifthSecondPassed) mIsTargetNear = mLook.TriggerByDistance && HasTarget(ship);
    const bool shallOpen = mIsTargetNear || (mLook.TriggerByMovement && thrust > mLook.TriggerBySpeedFactor)
        || (mLook.TriggerBySpawnServerEvent && mTimeLeft > 0);
    if (std::exchange(mShallOpen, shallOpen) == shallOpen) mDelay -= dt;
    else mDelay = shallOpen ? mLook.TriggerAnimationActivateDelay : mLook.TriggerAnimationDeactivateDelay;
    if (mDelay > 0 || mIsOpen == shallOpen) return {};
    mIsOpen = shallOpen;
    const std::string_view name = mIsOpen ? "activate" : "deactivate";
    model.TriggerAnimation(name);
    return name;
}

}  // namespace qd
