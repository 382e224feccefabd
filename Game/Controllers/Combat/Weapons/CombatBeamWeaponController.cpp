/*
 * Mirrors the server's state of one beam and tells the views what changed. `InitBattleState` takes
 * the fixed values and registers the beam with its owner's parts; after that, each message goes
 * through `ProcessState`, which handles the targets, then the warm-up, then the switch on or off.
 * Between messages, `Update` lets the warm-up time run on. Event handlers may dispose the beam, so
 * this is checked again before later steps.
 */
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"

namespace qd {

void CombatBeamWeaponController::InitBattleState(const comms::BeamState& first, CombatObjectController* owner) {
    static constexpr Logger log = Log::GetLoggerForClass<CombatBeamWeaponController>();
    mAttachedTo = owner;
    mSlotId = first.slotId;
    mMaxRange = first.maxRange;
    mBeamType = first.beamtype;
    // A target mode of 1 marks a beam with an area. The width is only taken for a rectangle, and a
    // shape that isn't specified becomes -1.
    mSkill = {.IsSkill = first.targetMode == 1,
        .ShapeType = first.skillShapeType.Specified() ? int{first.skillShapeType} : -1};
    if (mSkill.ShapeType == 0) mSkill.ShapeWidth = first.skillShapeWidth;
    FittedParts* fitted = owner ? owner->Fitted() : nullptr;
    if (fitted) fitted->AddBeamWeapon(*this);
    else log.Error("Unable to find valid controller for beam weapon. BeamId=", *first.id, ", Owner=", *first.ownerId);
}

CombatComponentController* CombatBeamWeaponController::GetComponentController() const {
    const FittedParts* fitted = mAttachedTo ? mAttachedTo->Fitted() : nullptr;
    // The part is searched by its slot on each call and not stored, as it may be created after the
    // beam.
    return fitted ? fitted->Find(mSlotId) : nullptr;
}

bool CombatBeamWeaponController::IsActiveAbilityBeam() const {
    const CombatComponentController* component = GetComponentController();
    return component && component->Node().GetValueOrElse("type.activeAbility_numCharges", 0) > 0;
}

// ---- Values from the server ----

void CombatBeamWeaponController::ProcessState(const comms::BeamState& state, uint32_t due) {
    // The link is set again with each message, because the part may have been missing at the
    // earlier ones.
    if (CombatComponentController* component = GetComponentController()) component->Beam = this;
    TakeTargets(state);
    state.skillRelativeAngle.CopyTo(mSkill.RelativeAngle);
    TakeWarmUp(state, due);
    if (!IsDisposed()) TakeActive(state);
}

// Turns the message's full list of targets into changes. With targets A and B and a message with B
// and C, A is removed, B keeps its place and C is appended. A message without targets removes them
// all.
void CombatBeamWeaponController::TakeTargets(const comms::BeamState& state) {
    const auto isAt = [](const CombatObjectController* target) {
        return [target](const auto& other) { return other.Get() == target; };
    };
    const Ref<CombatController> battle = Controller();
    for (const uint32_t id : state.targetIds)
        if (CombatObjectController* target = battle->FindByServerIndex(id)) mNewTargets.emplace_back(target);
    for (size_t i = 0; i < mTargets.size();) {
        const Ref<CombatObjectController> target = mTargets[i].Hold();
        // An object that no longer exists gives null. It is dropped from the list without an
        // event, as there is nothing to pass to the handlers.
        if (const auto kept = std::ranges::find_if(mNewTargets, isAt(target.Get()));
            target && kept != mNewTargets.end()) {
            mNewTargets.erase(kept);
            ++i;
            continue;
        }
        // The list is changed before the event, so handlers no longer see the target in
        // `GetTargets`. The index stays, as the next target has moved here.
        mTargets.erase(mTargets.begin() + static_cast<std::ptrdiff_t>(i));
        if (target) OnTargetRemoved.Raise(*target);
    }
    for (size_t i = 0; i < mNewTargets.size(); ++i) {
        mTargets.push_back(mNewTargets[i]);
        if (const Ref<CombatObjectController> target = mNewTargets[i].Hold()) OnTargetAdded.Raise(*target);
    }
    mNewTargets.clear();
}

// A beam warms up before it fires. The server sends for how long the beam has been warming up, or a negative number if
// it isn't warming up. Until the next message, the client lets this time run on.
void CombatBeamWeaponController::TakeWarmUp(const comms::BeamState& state, uint32_t due) {
    const float before = mBeforeFireTime, time = static_cast<float>(due);
    state.beforeFireMaxTime.CopyTo(mBeforeFireMaxTime);
    state.beforeFireTime.CopyTo(mBeforeFireTime);
    if (mBeforeFireTime < 0) return;
    // Each change from a negative time to 0 or more creates the value here. `Update` and
    // `GetBeforeFireProgress` rely on this: they read `mBeforeFire` without a check whenever
    // `mBeforeFireTime` isn't negative.
    if (before < 0) mBeforeFire.emplace(mBeforeFireTime, 1.f, time, mBeforeFireMaxTime);
    else mBeforeFire->SetTargetValue(mBeforeFireMaxTime);
    // Compared with the server's last number, not with the time that has run on here. The same
    // number again brings no news, so the running value is left alone.
    if (before >= 0 && before != mBeforeFireTime) mBeforeFire->SyncValue(mBeforeFireTime, time);
}

// If the server's message doesn't contain "active", the beam is switched off.
void CombatBeamWeaponController::TakeActive(const comms::BeamState& state) {
    const bool wasActive = std::exchange(mActive, state.active);
    if (wasActive != mActive) {
        // Switching off sets this to true and switching on sets it to false, so it stays true
        // until the beam is on again.
        mFinishing = wasActive;
        OnActiveStateChanged.Raise(mActive);
    }
    // While the beam is off, the last fire position and `mMaxRangeTargetPos` are kept.
    if (!mActive || IsDisposed()) return;
    if (state.firePosX.Specified()) mFirePos = {float{state.firePosX}, float{state.firePosY}};
    mMaxRangeTargetPos = state.maxRangeTargetPos;
    if (state.exBurstState) OnBeamWeaponBurst.Raise();
}

// ---- Update of each frame ----

void CombatBeamWeaponController::Update(const BattleFrame& frame) {
    if (mBeforeFireTime >= 0) mBeforeFire->UpdateTime(static_cast<float>(frame.Step));
}

float CombatBeamWeaponController::GetBeforeFireProgress() const {
    if (mBeforeFireTime < 0) return -1;
    // 1.5 of 3 seconds gives 0.5. A maximum of 0 counts as fully warmed up, which also avoids a
    // division by zero.
    return mBeforeFireMaxTime > 0 ? mBeforeFire->GetValue() / mBeforeFireMaxTime : 1;
}

bool CombatBeamWeaponController::HasAudioProperty(Text key, Text value) const {
    if (key == "category") return HasSoundCategory(value);
    return CombatObjectController::HasAudioProperty(key, value);
}

}  // namespace qd
