#pragma once
#include "Game/Controllers/Combat/CombatObjectController.h"
#include "Game/Controllers/Combat/IncomingBattleState.h"
#include "Lib/Core/Math/InterpolatedValue.h"
#include <optional>

namespace qd {

class CombatComponentController;

// A beam that a ship or building fires at targets or over an area. Beams can be switched on and off. Their objects stay
// until the end of the battle.
class CombatBeamWeaponController : public CombatObjectController {
    using Text = std::string_view;
public:
    static constexpr Text KIND = "CombatBeamWeapon";
    // the object's id is this number plus the beam's index in the battle states
    static constexpr uint32_t FIRST_ID = 5000;

    void InitBattleState(const comms::BeamState& first, CombatObjectController* owner);
    void ProcessState(const comms::BeamState& state, uint32_t due);
    void Update(const BattleFrame& frame) override;
    bool HasAudioProperty(Text key, Text value) const override;

    // ---- Properties ----

    CombatObjectController* AttachedTo() const { return mAttachedTo.Get(); }
    // The ship's or building's part that fires the beam. Null until the server has sent the part.
    CombatComponentController* GetComponentController() const;
    const std::string& BeamType() const { return mBeamType; }
    float MaxRange() const { return mMaxRange; }
    bool IsActiveAbilityBeam() const;

    struct Skill {  // the area that the beam covers; a beam with an area has no targets
        bool IsSkill = false;
        int ShapeType = -1;                       // 0: a rectangle
        float ShapeWidth = 0, RelativeAngle = 0;  // the angle is relative to the owner's heading
    };
    const Skill& SkillShape() const { return mSkill; }

    // ---- Activity ----

    bool Active() const { return mActive; }
    bool Finishing() const { return mFinishing; }  // the beam was on before and has been switched off
    const Vector2& FirePos() const { return mFirePos; }
    // the beam hits nothing, so it is shown at its full range
    bool MaxRangeTargetPos() const { return mMaxRangeTargetPos; }
    // The objects that the beam hits, in the order in which they became targets.
    const std::vector<WeakRef<CombatObjectController>>& GetTargets() const { return mTargets; }
    float GetBeforeFireProgress() const;  // how far the beam has warmed up; less than 0: it needs no warm-up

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
    float mBeforeFireTime = -1, mBeforeFireMaxTime = 0;  // both in seconds
    std::optional<InterpolatedValue> mBeforeFire;
};

}  // namespace qd
