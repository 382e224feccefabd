/*
 * Takes a ship's health, shields and related combat values from battle states and tells the rest
 * of the game about changes. UpdateFrom handles what applies at once, while Execute handles what
 * waits for the state's time. Health and shield values pass through a Condition, which holds only
 * what the server has sent. Set then applies it, and this is where the death of the ship and the
 * loss of its shield are noticed.
 */
#include "Game/Controllers/Combat/Ships/ShipVitals.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"

namespace qd {

static constexpr Logger shipLog = Log::GetLoggerForClass<CombatShipController>();
using MessageForView = ObjectController::MessageForView;

ShipVitals::ShipVitals(CombatShipController& ship)
    : mShip(ship), mHealth(ship, "health", -1), mShieldHealth(ship, "shieldHealth", -1),
      mShieldTypeShown(ship, "shieldType") {}

void ShipVitals::Init(const comms::CombatEntityState& entity, const comms::PhaseScreen* fleetScreen) {
    // Read before Set, whose listeners may ask for the health in points.
    mMaxHealth = mShip.Node().GetValueOrElse("type.health", 0.f);
    TakePhase(entity, fleetScreen);
    Set(Condition::Of(entity));
}

// ---- Values that apply at once ----

void ShipVitals::UpdateFrom(const comms::CombatEntityState& entity) {
    TakeSpecialWeapons(entity);
    entity.shieldOverloaded.CopyTo(mShieldsOverloaded);
    Debug.UpdateFrom(entity);
    if (entity.shieldType.Specified()) TakeShieldType(entity.shieldType);
    TakeArmorHeal(entity);
    if (entity.phaseSyncEffect.Specified()) {
        mPhaseSyncEffect = std::string_view(entity.phaseSyncEffect);
        OnPhaseSyncEffectReceived.Raise(mPhaseSyncEffect);
    }
    for (const comms::DamageAllocation& damage : entity.damageAllocations)
        if (damage.target.Specified() && damage.amount.Specified())
            OnDamageAllocationOccurred.Raise(damage.target, damage.amount);
}

void ShipVitals::TakeSpecialWeapons(const comms::CombatEntityState& entity) {
    entity.onShieldDeathWeapon.CopyTo(mOnShieldDeathWeapon);
    entity.onHealthWeapon.CopyTo(mOnHealthWeapon);
    entity.shieldDeathWeaponWarmupTime.CopyTo(mShipWeaponWarmupTime);
    // Both weapons share one warm-up time. Each message goes out directly after its own time is
    // stored, so the view can read the right one even if a state contains both. Afterwards, the
    // health weapon's time remains.
    if (entity.shieldDeathWeaponWarmupTime.Specified())
        mShip.OnMessageForViewRecieved(MessageForView::OnShieldDeathWeaponWarmup);
    entity.healthWeaponWarmupTime.CopyTo(mShipWeaponWarmupTime);
    if (entity.healthWeaponWarmupTime.Specified()) mShip.OnMessageForViewRecieved(MessageForView::OnHealthWeaponWarmup);
}

void ShipVitals::TakeShieldType(uint32_t type) {
    // An unknown type is logged, and the ship keeps the type it had.
    if (type > static_cast<uint32_t>(ShieldState::PhaseScreen)) {
        shipLog.Remote(
            "ERROR.CombatShipController.ProcessState", "Unsupported shield type received from combat server.");
        return shipLog.Error("Unsupported shield type of ", type, " received from combat server");
    }
    mShipShieldType = static_cast<ShieldState>(type);
    mShieldTypeShown.Set(static_cast<int>(type));
}

void ShipVitals::TakeArmorHeal(const comms::CombatEntityState& entity) {
    if (!entity.armorHealTargetX.Specified() || !entity.armorHealTargetY.Specified()
        || !entity.armorHealthGained.Specified())
        return;
    // The target counts as present only if the state has its number and says that it isn't dead.
    // If either is missing, the event gets -1.
    const bool isThere = entity.armorHealTargetId.Specified() && entity.isArmorHealTargetDead.Specified()
        && !entity.isArmorHealTargetDead;
    // If the armour can steal 120 in total and has gained 30, the ratio is 0.25. A total of 0
    // gives 0 instead of a division by zero.
    const float most = mShip.PartStats.TotalLifeStealArmor();
    OnArmorHealTargetReceived.Raise({.From = {float{entity.armorHealTargetX}, float{entity.armorHealTargetY}},
        .Ratio = most > 0 ? entity.armorHealthGained / most : 0,
        .Target = isThere ? static_cast<int>(entity.armorHealTargetId) : -1});
}

// ---- Values that apply when the client's time reaches the state's time ----

void ShipVitals::Execute(const comms::CombatEntityState& entity, const comms::PhaseScreen* fleetScreen) {
    entity.hit.CopyTo(mHitStatus);
    if (entity.fireArcX.Specified()) mFireArcOffset = {float{entity.fireArcX}, float{entity.fireArcY}};
    entity.fireArcBaseRadius.CopyTo(mFireArcBaseRadius);
    TakePhase(entity, fleetScreen);
    Set(Condition::Of(entity));
}

ShipVitals::Condition ShipVitals::Condition::Of(const comms::CombatEntityState& entity) {
    Condition told;
    told.Add(entity);
    return told;
}

// Overwrites only what the state contains. When several states are added in order, the last value
// of each kind remains, and Set applies just that one.
void ShipVitals::Condition::Add(const comms::CombatEntityState& entity) {
    if (entity.health.Specified()) Health = entity.health;
    if (entity.shieldHealth.Specified()) Shield = entity.shieldHealth;
    if (entity.hasEscaped.Specified()) HasEscaped = entity.hasEscaped;
}

void ShipVitals::Set(const Condition& told) {
    mHasEscaped = told.HasEscaped.value_or(mHasEscaped);
    // Health must come before the shield. SetShieldHealth checks Health(), so a ship that dies in
    // the same state doesn't also report a destroyed shield.
    if (told.Health) SetHealth(*told.Health);
    if (told.Shield) SetShieldHealth(*told.Shield);
}

void ShipVitals::TakePhase(const comms::CombatEntityState& entity, const comms::PhaseScreen* fleetScreen) {
    const comms::PhaseScreen* screen = entity.phaseScreen ? &*entity.phaseScreen : fleetScreen;
    if (!screen) return;
    if (!entity.phaseScreen) entity.forceOutOfPhase.CopyTo(mPhase.IsForcedOut);
    screen->health.CopyTo(mPhase.Health);
    screen->active.CopyTo(mPhase.IsStateActive);
}

void ShipVitals::SetHealth(float value) {
    if (!mHealth.Set(value)) return;
    OnHealthUpdated.Raise(value);
    // The exchange lets the death be raised only once. The ship stays dead even if a later state
    // gives it health above 0.
    if (value > 0 || std::exchange(mIsDead, true)) return;
    // Cleared first, so that listeners of OnShipDeath find no effects still running.
    mShip.Triggers.Clear();
    OnShipDeath.Raise();
}

void ShipVitals::SetShieldHealth(float value) {
    // Both messages depend on the step from the old value to the new one: 0.4 to 0 reports a
    // destroyed shield, but -1 to 0 doesn't, since no shield was known. They are sent before the
    // new value is stored, so ShieldHealth() still returns the old one to a receiver.
    const float before = ShieldHealth();
    if (value == 0 && Health() != 0 && before > 0) mShip.OnMessageForViewRecieved(MessageForView::ShieldDestroyed);
    if (value == 1 && Health() != 0 && before < 1) mShip.OnMessageForViewRecieved(MessageForView::ShieldRecharged);
    if (mShieldHealth.Set(value)) mPreviousShieldHealth = before;
    // Never goes back to false, so HasShield() stays true after the shield is used up.
    mHadShield |= value > 0;
}

}  // namespace qd
