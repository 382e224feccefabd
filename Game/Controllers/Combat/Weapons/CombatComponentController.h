#pragma once
#include "Game/Controllers/Base/Ships/Components.h"
#include "Game/Controllers/Combat/BattleKinds.h"
#include "Game/Controllers/Combat/CombatObjectController.h"
#include "QDProto/BattleState.h"

namespace qd {

class CombatBeamWeaponController;

// A part in a slot of a ship or building of a battle: a weapon, a shield, a hangar, a skin. When its weapon fires, both
// the part and its ship or building tell views of it.
class CombatComponentController : public CombatObjectController, public IComponentController {
    using Text = std::string_view;
public:
    using FireStatus = comms::ComponentState::FireStatus;
    static constexpr Text KIND = "CombatComponent";
    static constexpr uint32_t MOST = 10000;  // the most parts that one ship or building can have

    // Called by the owner when a state first names the part. Raises `OnNewObject` of the battle. Null when the
    // definitions don't know the part.
    static CombatComponentController* Make(CombatObjectController& owner, const comms::ComponentState& state);
    void Init() override;
    void ProcessState(const comms::ComponentState& state);
    void Update(const BattleFrame& frame) override;
    bool HasAudioProperty(Text key, Text value) const override;

    // ---- What it is ----

    bool IsShield() const override { return mIsShield; }
    bool IsHangar() const override { return mIsHangar; }
    bool IsWeapon() const override { return mIsWeapon; }
    bool IsModuleSkin() const override { return mIsModuleSkin; }
    CombatObjectController* Owner() const { return mOwner.Get(); }
    const std::string& SlotName() const { return mSlotName; }  // "LB_01"
    FireArcGroup ArcGroup() const { return mArcGroup; }
    WeakRef<CombatBeamWeaponController> Beam;  // the beam that it fires, once there is one

    // ---- What it does ----

    float Direction() const { return mDirection; }  // degrees, 0 to below 360
    FireStatus GetFireState() const { return mFireState; }
    float GetFireStateTime() const { return mStateTime; }  // seconds
    float GetBeforeFireProgress() const;                   // how far it has warmed up; 0 without a warm-up
    float RangeMin() const { return mRangeMin; }
    float RangeMax() const { return mRangeMax; }
    bool IsWeaponActivated() const { return mIsWeaponActivated; }  // some weapons wait for a trigger
    bool IsExplosiveWeapon() const { return mIsExplosiveWeapon; }

    // ---- The ability of its slot, and how strongly its arc is drawn ----

    struct Ability {
        bool IsCharging = false, IsActive = false;
        int NumCharges = -1;
        float Progress = 0;  // of the charge, from 0 to 1
    };
    void SetAbility(const Ability& ability) { mAbility = ability; }  // called by the ship whenever the ability changes
    // The effect to show at the part's slot. Empty while the part's ability isn't at work.
    std::string AbilityTriggerEffect() const;
    bool HasAbilityChargeDisplay() const { return mHasAbilityChargeDisplay; }
    float GetAbilityChargeAlpha() const { return mAbilityChargeAlpha; }
    float GetFireArcAlpha() const { return mFireArcAlpha; }
    bool IsFireArcVisible() const { return mFireArcAlpha > 0; }

    bool FirstPlay = false;  // its sound is played for the first time, and is a different one then
    Event<float> OnDirectionChanged;
    Event<FireStatus> OnFireStatusChanged;
    // the effect on its ship, and for how many seconds
    Event<Text, float> OnConditionalWeaponFiringStateChanged;
private:
    const ObjectController& AsObject() const override { return *this; }
    void OnEquippedTo(IComponentController&, Text) override {}  // nothing is refitted in a battle
    void OnUnequippedFrom(IComponentController&, Text) override {}
    void SetSlot(const comms::ComponentState& state);
    void TakeRange(const comms::ComponentState& state);
    void SetFireState(FireStatus status);
    void TellConditionalWeapon();
    void UpdateAbility();

    WeakRef<CombatObjectController> mOwner;
    std::string mSlotName;
    FireArcGroup mArcGroup = FireArcGroup::INVALID;
    bool mIsShield = false, mIsHangar = false, mIsWeapon = false, mIsModuleSkin = false, mLaunchesCraft = false;
    bool mIsWeaponActivated = true, mIsExplosiveWeapon = false;
    float mDirection = 0, mRangeMin = 0, mRangeMax = 0;
    FireStatus mFireState = FireStatus::FS_NONE;
    float mStateTime = 0, mBeforeFireMaxTime = 0;  // seconds
    Ability mAbility;
    bool mIsWaitingAbilityShot = false, mHasAbilityChargeDisplay = false;
    float mAbilityChargeAlpha = 0, mFireArcAlpha = 1;
};

}  // namespace qd
