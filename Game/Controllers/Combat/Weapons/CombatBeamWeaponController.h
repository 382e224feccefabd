#pragma once
#include "Game/Controllers/Combat/ArrivedState.h"
#include "Game/Controllers/Combat/CombatObjectController.h"
#include "Lib/Core/Math/InterpolatedValue.h"
#include <optional>

namespace qd {

class CombatComponentController;

// A beam from a ship or building to all targets that it hits now, or over an area. The object stays for the rest of the
// battle, while the beam is switched on and off.
class CombatBeamWeaponController : public CombatObjectController {
    using Text = std::string_view;
public:
    static constexpr Text KIND = "CombatBeamWeapon";
    static constexpr uint32_t FIRST_ID = 5000;  // an object's id is this plus the beam's number in the states

    void InitBattleState(const comms::BeamState& first, CombatObjectController* owner);
    void ProcessState(const comms::BeamState& state, uint32_t due);
    void Update(const BattleFrame& frame) override;
    bool HasAudioProperty(Text key, Text value) const override;

    // ---- What it is ----

    CombatObjectController* AttachedTo() const { return mAttachedTo.Get(); }  // the ship or building
    // the part that fires it; null while the part isn't known
    CombatComponentController* GetComponentController() const;
    const std::string& BeamType() const { return mBeamType; }
    float MaxRange() const { return mMaxRange; }
    bool IsActiveAbilityBeam() const;

    struct Skill {  // the area that the beam covers, if it has one in place of targets
        bool IsOne = false;
        int ShapeType = -1;                       // 0: a rectangle
        float ShapeWidth = 0, RelativeAngle = 0;  // from the owner's heading
    };
    const Skill& SkillShape() const { return mSkill; }

    // ---- What it does ----

    bool Active() const { return mActive; }
    bool Finishing() const { return mFinishing; }  // it has been switched off just now
    const Vector2& FirePos() const { return mFirePos; }
    bool MaxRangeTargetPos() const { return mMaxRangeTargetPos; }  // it ends at its full range and hits nothing
    // what it hits, in the order in which the targets came
    const std::vector<WeakRef<CombatObjectController>>& GetTargets() const { return mTargets; }
    float GetBeforeFireProgress() const;  // how far it has warmed up; below 0 without a warm-up

    Event<CombatObjectController&> OnTargetRemoved, OnTargetAdded;  // raised in this order
    Event<bool> OnActiveStateChanged;
    Event<> OnBeamWeaponBurst;
private:
    void TakeTargets(const comms::BeamState& state);
    void TakeWarmUp(const comms::BeamState& state, uint32_t due);
    void TakeActive(const comms::BeamState& state);
    WeakRef<CombatObjectController> mAttachedTo;
    uint32_t mSlotId = 0;
    std::string mBeamType;
    float mMaxRange = 0;
    Skill mSkill;
    std::vector<WeakRef<CombatObjectController>> mTargets, mNewTargets;
    Vector2 mFirePos{0};
    bool mActive = false, mFinishing = false, mMaxRangeTargetPos = false;
    float mBeforeFireTime = -1, mBeforeFireMaxTime = 0;  // seconds, as the server has told them
    std::optional<InterpolatedValue> mBeforeFire;
};

}  // namespace qd
