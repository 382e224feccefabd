#pragma once
#include "Game/Controllers/Combat/CombatObjectController.h"
#include "Game/Controllers/Combat/IncomingBattleState.h"
#include "Lib/Core/Math/InterpolatedValue.h"
#include <optional>

namespace qd {

class CombatComponentController;

// A beam that a ship or building fires at one or more targets, or over an area. The object exists for the rest of the
// battle, while the beam is switched on and off.
class CombatBeamWeaponController : public CombatObjectController {
    using Text = std::string_view;
public:
    static constexpr Text KIND = "CombatBeamWeapon";
    static constexpr uint32_t FIRST_ID = 5000;  // an object's id is this number plus the beam's index in the states

    void InitBattleState(const comms::BeamState& first, CombatObjectController* owner);
    void ProcessState(const comms::BeamState& state, uint32_t due);
    void Update(const BattleFrame& frame) override;
    bool HasAudioProperty(Text key, Text value) const override;

    // ---- What it is ----

    // the ship or building that fires the beam
    CombatObjectController* AttachedTo() const { return mAttachedTo.Get(); }
    // The part that fires the beam; null while the part isn't known.
    CombatComponentController* GetComponentController() const;
    const std::string& BeamType() const { return mBeamType; }
    float MaxRange() const { return mMaxRange; }
    bool IsActiveAbilityBeam() const;

    struct Skill {  // the area that the beam covers; such a beam has no targets
        bool IsOne = false;
        int ShapeType = -1;                       // 0: a rectangle
        float ShapeWidth = 0, RelativeAngle = 0;  // the angle is measured from the owner's heading
    };
    const Skill& SkillShape() const { return mSkill; }

    // ---- What it does ----

    bool Active() const { return mActive; }
    bool Finishing() const { return mFinishing; }  // the last state has switched the beam off
    const Vector2& FirePos() const { return mFirePos; }
    bool MaxRangeTargetPos() const { return mMaxRangeTargetPos; }  // the beam hits nothing, and ends at its full range
    // The objects that the beam hits, in the order in which they became targets.
    const std::vector<WeakRef<CombatObjectController>>& GetTargets() const { return mTargets; }
    float GetBeforeFireProgress() const;  // how far the beam has warmed up; below 0 if it needs no warm-up

    Event<CombatObjectController&> OnTargetRemoved, OnTargetAdded;  // `OnTargetRemoved` is raised first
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
    float mBeforeFireTime = -1, mBeforeFireMaxTime = 0;  // seconds, as the server has sent them
    std::optional<InterpolatedValue> mBeforeFire;
};

}  // namespace qd
