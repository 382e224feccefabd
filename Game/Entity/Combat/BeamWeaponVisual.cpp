#include "Game/Entity/Combat/BeamWeaponVisual.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/Utils/ICombatEntity.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

Ref<const BeamWeaponParams> BeamWeaponVisual::LookOf(const Context& weapon, ShooterSide side) {
    const Context* type = weapon.Exists("type");
    return type ? GameFactory::Inst().CreateBeamWeapon(ShotVisualOf(*type, side)) : nullptr;
}

BeamWeaponVisual::BeamWeaponVisual(CombatBeamWeaponController& beam, const ICombatEntity& owner, ShooterSide side)
    : mBeam(&beam), mOwner(owner), mDesc(LookOf(beam.Node(), side)), mDrawn(mDesc ? New<DrawnBeam>(mDesc) : nullptr),
      mSide(side == ShooterSide::ENEMY ? "shipenemycombatui" : "shipcombatui") {
    beam.OnBeamWeaponBurst.Add<&BeamWeaponVisual::OnBurst>(this);
}

void BeamWeaponVisual::Dispose() {
    SafeDispose(mDrawn);
    SafeDispose(mStrip);
    EndSounds();
    Disposable::Dispose();
}

// ---- The points of the beam ----

Vector3 BeamWeaponVisual::Source() const {
    const CombatComponentController* weapon = mBeam->GetComponentController();
    if (!weapon) return mOwner.DrawnPlace();
    const bool isOnBuilding = dynamic_cast<const CombatModuleController*>(weapon->Owner());
    return mOwner.GetWeaponSlotPosition(weapon->SlotName()) + Vector3(0, isOnBuilding ? mDesc->SourceOffsetY : 0, 0);
}

// Finds the points through which the beam goes. A point on a target moves smoothly from its last position, so that the
// beam doesn't jump.
bool BeamWeaponVisual::FindPoints(float dt) {
    const float left = std::pow(std::clamp(mDesc->Smooth, 0.f, 1.f), dt * 60);
    const ControllerEntities* entities = ControllerEntities::Current();
    const Vector3 source = Source();
    std::vector<Vector3> points{source};
    const std::vector<ICombatEntity*> before = std::exchange(mHurt, {});
    for (const WeakRef<CombatObjectController>& target : mBeam->GetTargets()) {
        if (!entities || !target) continue;
        if (const auto* craft = dynamic_cast<const CombatStrickerController*>(target.Get())) {
            const std::optional<Vector3> met = MeetSquadron(*craft, *entities);
            if (!met) continue;
            points.push_back(*met);
            mHurt.push_back(nullptr);
            continue;
        }
        auto* shown = dynamic_cast<ICombatEntity*>(entities->GetEntityFromController(*target));
        if (shown && !shown->IsDead() && !shown->HasEscaped()) {
            const size_t i = mHurt.size();
            const Vector3 met = PointOn(*shown, points.back());
            points.push_back(
                mWasActive && i < before.size() && before[i] == shown ? mix(met, mPoints[i + 1], left) : met);
            mHurt.push_back(shown);
        }
    }
    const bool endsAtTarget = points.size() > 1 && !mBeam->SkillShape().IsSkill;
    if (const std::optional<Vector3> end = endsAtTarget ? std::nullopt : FarEnd(source)) {
        points = {source, *end};
        mHurt.clear();
    }
    const bool hits = points.size() > 1;
    if (hits) mPoints = std::move(points);
    else if (!mPoints.empty()) mPoints.front() = source;
    return hits;
}

std::optional<Vector3> BeamWeaponVisual::MeetSquadron(
    const CombatStrickerController& craft, const ControllerEntities& entities) {
    const CombatObjectController* carrier = craft.Owner();
    const auto* shown = carrier ? dynamic_cast<const ICombatEntity*>(entities.GetEntityFromController(*carrier))
                                : nullptr;
    return shown ? shown->BurnSquadron(craft) : std::nullopt;
}

// The beam of an ability keeps its angle to the ship's heading, other beams lead to where they were aimed. All beams
// end at their range.
std::optional<Vector3> BeamWeaponVisual::FarEnd(const Vector3& source) const {
    const IsoCartXForms* iso = FxManager::Inst().Iso();
    if (!iso || (!mBeam->SkillShape().IsSkill && !mBeam->MaxRangeTargetPos())) return std::nullopt;
    const Vector2 from = iso->isoToServerCoords(Vector2(source)), heading = mOwner.GetServerRotation();
    const float angle = mBeam->SkillShape().RelativeAngle, range = mBeam->MaxRange();
    const Vector2 turned(heading.x * std::cos(angle) - heading.y * std::sin(angle),
        heading.x * std::sin(angle) + heading.y * std::cos(angle));
    const Vector2 way = mBeam->SkillShape().IsSkill ? turned : Normalized(mBeam->FirePos() - from),
                  slot = from - mOwner.GetServerPos();
    // The range is measured from the ship's middle, although the beam begins at the weapon.
    const float along = dot(way, slot), root = along * along - (dot(slot, slot) - range * range);
    return Vector3(iso->serverToIsoCoords(from + way * (std::sqrt(std::max(root, 0.f)) - along)), source.z);
}

// Where the beam hits the target: on the near side of the hull, over which it sweeps to and fro.
Vector3 BeamWeaponVisual::PointOn(const ICombatEntity& target, const Vector3& from) const {
    const HullShape hull = target.Shape();
    const Vector2 source(from), beyond = hull.Middle * 2.f - source, way = Normalized(beyond - source);
    const auto through = hull.Cross(source, beyond);
    const Vector2 met = through ? mix(source, beyond, std::lerp(through->In, through->Out, mDesc->TargetLinePos))
                                : hull.Middle;
    const Vector2 half = Vector2(-way.y, way.x) * (mDesc->TargetLineLen / 2);
    const auto cut = hull.Cross(met - half, met + half);
    const float sweep = std::fmod(mTime * mDesc->CutSpeed, 2.f), part = sweep < 1 ? sweep : 2 - sweep;
    const Vector2 point = cut ? mix(met - half, met + half, std::lerp(cut->In, cut->Out, part)) : met;
    return {point, target.DrawnPlace().z};
}

// ---- Once a frame ----

Vector2 BeamWeaponVisual::HalfOfStrip(const Vector3& from, const Vector3& to) const {
    const IsoCartXForms& iso = *FxManager::Inst().Iso();
    const Vector2 way = Normalized(iso.isoToServerCoords(Vector2(to - from)));
    return iso.serverToIsoCoords(Vector2(-way.y, way.x) * (mBeam->SkillShape().ShapeWidth / 2));
}

void BeamWeaponVisual::ShowStrip(float dt) {
    // how much the strip's opacity changes in a second: `COMES` while it appears, `GOES` while it fades
    constexpr float COMES = 5, GOES = 1.5f;
    if (mBeam->SkillShape().ShapeType != 0) return;
    const float goes = mDesc->ShapeUIFadeoutSpeed > 0 ? mDesc->ShapeUIFadeoutSpeed : GOES;
    const CombatComponentController* weapon = mBeam->GetComponentController();
    float charged = mBeam->GetBeforeFireProgress();
    if (charged < 0) charged = weapon && weapon->HasAbilityChargeDisplay() ? weapon->GetAbilityChargeAlpha() : -1;
    const bool isCharging = charged >= 0 && !mBeam->Active();
    if (isCharging) mCharged = charged;
    mStripAlpha = std::clamp(mStripAlpha + (isCharging ? COMES : -goes) * dt, 0.f, 1.f);
    const Vector3 source = Source();
    const std::optional<Vector3> end = mStripAlpha > 0 ? FarEnd(source) : std::nullopt;
    if (!end) return SafeDispose(mStrip);
    if (!mStrip) mStrip = New<BeamRectShapeUI>(mSide, mDesc->ShapeUIParams);
    mStrip->Render(source, *end, HalfOfStrip(source, *end), mCharged, mStripAlpha);
}

void BeamWeaponVisual::OnBurst() {
    mUntilBurst = mBeam->Node().GetValueOrElse("type.weaponBoost_exBurstFxTriggerTime", 0.f);
}

bool BeamWeaponVisual::IsBurst(bool isActive, float dt) {
    if (!isActive) mUntilBurst.reset();
    return mUntilBurst && (*mUntilBurst -= dt) <= 0;
}

Ref<SoundInitParams> BeamWeaponVisual::Play(std::string_view bank, const Vector3& place) const {
    const Ref<SoundInitParams> sound = AudioEngine::Inst().GetSoundFromBankName(bank, mBeam.Get());
    sound->SetPos(place);
    AudioEngine::Inst().Play(sound);
    return sound;
}

void BeamWeaponVisual::EndSounds() {
    for (Ref<SoundInitParams>* sound : {&mFireSound, &mHitSound})
        if (*sound) std::exchange(*sound, nullptr)->FadeOut();
}

void BeamWeaponVisual::Update(float dt) {
    if (!mDrawn || !mBeam || dt <= 0) return;
    ShowStrip(dt);
    if (!mDrawn->IsSeen() && !mBeam->Active()) return;
    const bool isActive = FindPoints(dt) && mBeam->Active(),
               isStrip = mBeam->SkillShape().IsSkill && mBeam->SkillShape().ShapeType == 0 && mPoints.size() > 1;
    mTime += dt;
    const DrawnBeam::State state{.IsFiring = isActive,
        .IsBurst = IsBurst(isActive, dt),
        .Hits = !mHurt.empty() || mBeam->SkillShape().IsSkill,
        .HalfOfStrip = isStrip ? HalfOfStrip(mPoints[0], mPoints[1]) : Vector2(0)};
    const size_t count = mDrawn->Update(mPoints, state, dt);
    mWasActive = mDrawn->IsSeen();
    for (size_t i = mDrawn->NumReached() - count; i < mDrawn->NumReached(); ++i) {
        const bool isSquadron = i < mHurt.size() && !mHurt[i];
        if (i < mHurt.size() && mHurt[i]) mHurt[i]->AddHit(Vector2(mPoints[i + 1]));
        if (!mHitSound && !isSquadron) mHitSound = Play("beamhit", mPoints[i + 1]);
    }
    if (!isActive) EndSounds();
    else if (!mFireSound) mFireSound = Play("beamfire", mOwner.DrawnPlace());
}

}  // namespace qd
