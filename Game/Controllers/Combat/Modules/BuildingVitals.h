#pragma once
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Game/Controllers/Mirrored.h"
#include "QDProto/Forward.h"

namespace qd {

class CombatModuleController;

// Health and shield of a building. 1 is the maximum, unless a value is in points. The events for damage and destruction
// are raised once each.
class BuildingVitals {
public:
    explicit BuildingVitals(CombatModuleController& module);
    float Health() const { return mHealth.Get(); }
    float MaxHealth() const { return mMaxHealth; }  // points
    float NonNormalisedHealth() const { return Health() * mMaxHealth; }
    float ShieldHealth() const { return mShieldHealth.Get(); }
    float PhaseHealth() const { return mPhaseHealth; }
    bool IsDamaged() const { return mIsDamaged; }  // the building has lost at least half of its health
    bool IsDead() const { return mIsDead; }
    bool HasShield() const { return mHasShield; }  // the building has or had a shield in this battle
    bool ShieldsOverloaded() const { return mShieldsOverloaded; }
    ShieldState CurrentShieldType() const { return mShieldType; }

    void Init();
    void UpdateFrom(const comms::CombatEntityState& entity);
    Event<> OnDeath;
private:
    void SetHealth(float value);
    void TakeShieldType(uint32_t type);
    CombatModuleController& mModule;
    Mirrored<float> mHealth, mShieldHealth;
    float mMaxHealth = 0, mPhaseHealth = 0;  // points
    bool mIsDamaged = false, mIsDead = false, mHasShield = false, mShieldsOverloaded = false;
    ShieldState mShieldType = ShieldState::None;
};

}  // namespace qd
