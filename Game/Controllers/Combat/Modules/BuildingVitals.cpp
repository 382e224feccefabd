/*
 * Applies the health and shield values of a server message to a building and turns falling health
 * into two notices, damage and death. Values missing from a message stay as they were. Health
 * comes last in `UpdateFrom`, because its change can raise events whose handlers dispose the
 * building.
 */
#include "Game/Controllers/Combat/Modules/BuildingVitals.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"

namespace qd {

BuildingVitals::BuildingVitals(CombatModuleController& module)
    : mModule(module), mHealth(module, "health", 1), mShieldHealth(module, "shieldHealth") {}

void BuildingVitals::Init() { mMaxHealth = mModule.Node().GetValueOrElse("type.health", 0.f); }

void BuildingVitals::UpdateFrom(const comms::CombatEntityState& entity) {
    entity.maxHealth.CopyTo(mMaxHealth);
    entity.shieldOverloaded.CopyTo(mShieldsOverloaded);
    if (entity.shieldType.Specified()) TakeShieldType(entity.shieldType);
    if (entity.phaseScreen) entity.phaseScreen->health.CopyTo(mPhaseHealth);
    if (entity.shieldHealth.Specified()) {
        mHasShield |= entity.shieldHealth != 0;
        mShieldHealth.Set(entity.shieldHealth);
    }
    if (entity.health.Specified() && !mModule.IsDisposed()) SetHealth(entity.health);
}

void BuildingVitals::SetHealth(float value) {
    constexpr float DAMAGED = 0.5f;
    // The new value is stored first, even for a dead building; the other checks only hold back the
    // notices.
    if (!mHealth.Set(value) || mIsDead || mModule.IsDisposed()) return;
    if (value > 0) {
        // A fall from 0.6 to 0.5 sends `OnDamaged` once; a fall from 0.6 straight to 0 sends only
        // `OnDeath`.
        if (value <= DAMAGED && !std::exchange(mIsDamaged, true))
            mModule.OnMessageForViewRecieved(ObjectController::MessageForView::OnDamaged);
        return;
    }
    mIsDead = true;
    OnDeath.Raise();
    mModule.OnMessageForViewRecieved(ObjectController::MessageForView::OnDeath);
}

void BuildingVitals::TakeShieldType(uint32_t type) {
    static constexpr Logger log = Log::GetLoggerForClass<CombatModuleController>();
    // An unknown type is logged, and the building keeps its earlier type.
    if (type <= static_cast<uint32_t>(ShieldState::LifeStealArmor))
        return void(mShieldType = static_cast<ShieldState>(type));
    log.Remote("ERROR.CombatShipController.ProcessState", "Unsupported shield type received from combat server.");
    log.Error("Unsupported shield type of ", type, " received from combat server");
}

}  // namespace qd
