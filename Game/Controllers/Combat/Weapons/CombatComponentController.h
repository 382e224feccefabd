#pragma once
#include "Game/Controllers/Base/Ships/Components.h"
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Game/Controllers/Combat/CombatObjectController.h"
#include "QDProto/BattleState.h"

namespace qd {

class CombatBeamWeaponController;

// A part in a slot of a ship or building during a battle, such as a weapon, a shield, a hangar or a skin. When a weapon
// fires, both the part and its ship or building raise events for the views.
class CombatComponentController : public CombatObjectController, public IComponentController {
    using Text = std::string_view;
public:
    using FireStatus = comms::ComponentState::FireStatus;
    static constexpr Text KIND = "CombatComponent";
    static constexpr uint32_t MOST = 10000;  // no ship or building can have more parts

    // Creates a part when the server's messages about the battle first mention it, and raises `OnNewObject` of the
    // battle. Returns null if the part has no definition.
    static CombatComponentController* Make(CombatObjectController& owner, const comms::ComponentState& state);
    void Init() override;
    void ProcessState(const comms::ComponentState& state);
    void Update(const BattleFrame& frame) override;
    bool HasAudioProperty(Text key, Text value) const override;

    // ---- Properties ----

    bool IsShield() const override { return mIsShield; }
    bool IsHangar() const override { return mIsHangar; }
    bool IsWeapon() const override { return mIsWeapon; }
    bool IsModuleSkin() const override { return mIsModuleSkin; }
    CombatObjectController* Owner() const { return mOwner.Get(); }
    const std::string& SlotName() const { return mSlotName; }  // such as "LB_01"
    FireArcGroup ArcGroup() const { return mArcGroup; }
    WeakRef<CombatBeamWeaponController> Beam;  // the beam that this part fires; null: there is none yet

    // ---- Activity ----

    float Direction() const { return mDirection; }  // degrees, from 0 to below 360
    FireStatus GetFireState() const { return mFireState; }
    float GetFireStateTime() const { return mStateTime; }  // seconds
    float GetBeforeFireProgress() const;                   // how far the weapon has warmed up, from 0 to 1
    float RangeMin() const { return mRangeMin; }
    float RangeMax() const { return mRangeMax; }
    // false: the weapon only fires after a certain event, which hasn't happened yet
    bool IsWeaponActivated() const { return mIsWeaponActivated; }
    bool IsExplosiveWeapon() const { return mIsExplosiveWeapon; }

    // ---- Ability of the part's slot, and visibility of its arc ----

    struct Ability {
        bool IsCharging = false, IsActive = false;
        int NumCharges = -1;
        float Progress = 0;  // how far the ability has charged, from 0 to 1
    };
    void SetAbility(const Ability& ability) { mAbility = ability; }
    // The name of the visual effect at the part's slot. Empty while the part's ability isn't active.
    std::string AbilityTriggerEffect() const;
    bool HasAbilityChargeDisplay() const { return mHasAbilityChargeDisplay; }
    float GetAbilityChargeAlpha() const { return mAbilityChargeAlpha; }
    float GetFireArcAlpha() const { return mFireArcAlpha; }
    bool IsFireArcVisible() const { return mFireArcAlpha > 0; }

    bool FirstPlay = false;  // whether sounds with the condition "first" are played
    Event<float> OnDirectionChanged;
    Event<FireStatus> OnFireStatusChanged;
    // Raised when the part's ship should show a visual effect. The values are the effect's name, and for how many
    // seconds it is shown.
    Event<Text, float> OnConditionalWeaponFiringStateChanged;
private:
    const ObjectController& AsObject() const override { return *this; }
    void OnEquippedTo(IComponentController&, Text) override {}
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
