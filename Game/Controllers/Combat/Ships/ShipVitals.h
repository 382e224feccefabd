#pragma once
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Game/Controllers/Combat/EntityDebugInfo.h"
#include "Game/Controllers/Mirrored.h"
#include "Platform/Math/Vector.h"

namespace qd {

class CombatShipController;

// A ship's health and shields, and the weapons that fire when one of them reaches 0. 1 is the maximum, unless a value
// is in points.
class ShipVitals {
public:
    using HitState = comms::CombatEntityState::HitState;
    explicit ShipVitals(CombatShipController& ship);

    float Health() const { return mHealth.Get(); }
    float MaxHealth() const { return mMaxHealth; }  // points
    float NonNormalisedHealth() const { return Health() * mMaxHealth; }
    float ShieldHealth() const { return mShieldHealth.Get(); }
    float PreviousShieldHealth() const { return mPreviousShieldHealth; }
    bool IsDead() const { return mIsDead; }
    bool HasEscaped() const { return mHasEscaped; }
    bool ShieldsOverloaded() const { return mShieldsOverloaded; }
    HitState HitStatus() const { return mHitStatus; }
    ShieldState CurrentShieldType() const { return mShipShieldType; }
    // Also true if the server hasn't said yet which kind of shield the ship has.
    bool HasShield() const { return mShipShieldType != ShieldState::None || mHadShield; }
    const Vector2& FireArcOffset() const { return mFireArcOffset; }
    float FireArcBaseRadius() const { return mFireArcBaseRadius; }

    // The weapons that fire when the ship's shield or its health reaches 0. Both have the same warm-up time.
    const std::string& OnShieldDeathWeapon() const { return mOnShieldDeathWeapon; }
    const std::string& OnHealthWeapon() const { return mOnHealthWeapon; }
    uint32_t GetShipWeaponWarmupTime() const { return mShipWeaponWarmupTime; }  // milliseconds

    struct Phase {
        bool IsActive() const { return IsStateActive && !IsForcedOut; }
        float Health = -1;
        bool IsStateActive = false, IsForcedOut = false;
    };
    const Phase& PhaseState() const { return mPhase; }
    // The name of a visual effect that surrounds the ship; empty: there is none.
    const std::string& PhaseSyncEffect() const { return mPhaseSyncEffect; }
    EntityDebugInfo Debug;

    // What one or several battle states say about the ship. A value that none of them contains is empty.
    struct Condition {
        static Condition Of(const comms::CombatEntityState& entity);
        void Add(const comms::CombatEntityState& entity);
        std::optional<float> Health, Shield;
        std::optional<bool> HasEscaped;
    };
    void Set(const Condition& told);
    void Init(const comms::CombatEntityState& entity, const comms::PhaseScreen* fleetScreen);
    void TakeMaxHealth(const comms::CombatEntityState& entity) { entity.maxHealth.CopyTo(mMaxHealth); }
    void UpdateFrom(const comms::CombatEntityState& entity);
    void Execute(const comms::CombatEntityState& entity, const comms::PhaseScreen* fleetScreen);

    Event<> OnShipDeath;
    Event<float> OnHealthUpdated;
    struct ArmorHeal {
        Vector2 From;
        float Ratio;  // the health that the armour has gained, as a part of the armour's maximum
        int Target;   // the number of the ship from which the armour has taken life; -1: it no longer exists
    };
    Event<const ArmorHeal&> OnArmorHealTargetReceived;
    Event<std::string_view> OnPhaseSyncEffectReceived;
    // the number of the ship that gets the damage, and how much damage it gets
    Event<uint32_t, float> OnDamageAllocationOccurred;
private:
    void SetHealth(float value);
    void SetShieldHealth(float value);
    void TakePhase(const comms::CombatEntityState& entity, const comms::PhaseScreen* fleetScreen);
    void TakeShieldType(uint32_t type);
    void TakeSpecialWeapons(const comms::CombatEntityState& entity);
    void TakeArmorHeal(const comms::CombatEntityState& entity);

    CombatShipController& mShip;
    Mirrored<float> mHealth, mShieldHealth;
    Mirrored<int> mShieldTypeShown;
    float mMaxHealth = 0, mPreviousShieldHealth = -1;
    std::string mPhaseSyncEffect;
    bool mIsDead = false, mHasEscaped = false, mShieldsOverloaded = false, mHadShield = false;
    HitState mHitStatus = HitState::HIT_NONE;
    ShieldState mShipShieldType = ShieldState::None;
    Phase mPhase;
    Vector2 mFireArcOffset{0};
    float mFireArcBaseRadius = -1;
    std::string mOnShieldDeathWeapon, mOnHealthWeapon;
    uint32_t mShipWeaponWarmupTime = 0;
};

}  // namespace qd
