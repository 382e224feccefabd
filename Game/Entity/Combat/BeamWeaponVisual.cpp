#include "Game/Entity/Combat/BeamWeaponVisual.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/Utils/ICombatEntity.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

static Ref<const BeamWeaponParams> LookOf(const CombatBeamWeaponController& beam, BeamWeaponVisual::Side side) {
    const Context& node = beam.Node();
    std::string look = side == BeamWeaponVisual::Side::FRIEND ? node.GetValueOrElse("type.visualFriendly", "") : std::string();
    if (look.empty()) look = node.GetValueOrElse("type.visual", "");
    return GameFactory::Inst().CreateBeamWeapon(look);
}

BeamWeaponVisual::BeamWeaponVisual(CombatBeamWeaponController& beam, const ICombatEntity& owner, Side side)
    : mBeam(&beam), mOwner(owner), mDesc(LookOf(beam, side)) {
    if (!mDesc) return;
    for (const FxLightParams& light : mDesc->Lights) FxManager::Inst().Lighting.AddLight(PartOf(mDesc.Header(), light), this);
}
void BeamWeaponVisual::Dispose() {
    End();
    for (std::vector<Ref<GfxShape>>& strokes : mStrokes) SafeDispose(strokes);
    mStrokes.clear();
    Disposable::Dispose();
}

// ---- Where it is ----

bool BeamWeaponVisual::FindPoints() {
    const CombatComponentController* weapon = mBeam->GetComponentController();
    const ControllerEntities* entities = ControllerEntities::Current();
    const Vector3 source = weapon ? mOwner.GetWeaponSlotPosition(weapon->SlotName()) : mOwner.DrawnPlace();
    std::vector<Vector3> points{source};
    mHurt.clear();
    for (const WeakRef<CombatObjectController>& target : mBeam->GetTargets()) {
        auto* shown = entities && target ? dynamic_cast<ICombatEntity*>(entities->GetEntityFromController(*target)) : nullptr;
        if (shown && !shown->IsDead() && !shown->HasEscaped()) points.push_back(PointOn(*shown, points.back())), mHurt.push_back(shown);
    }
    if (const std::optional<Vector3> end = points.size() > 1 && !mBeam->SkillShape().IsOne ? std::nullopt : FarEnd(source)) points = {source, *end}, mHurt.clear();
    const bool hits = points.size() > 1;
    if (hits) mPoints = std::move(points);
    else if (!mPoints.empty()) mPoints.front() = source;
    return hits;
}
// A skill burns as far as it reaches, whichever way its ship has turned it; others fly on to where they were aimed at.
std::optional<Vector3> BeamWeaponVisual::FarEnd(const Vector3& source) const {
    const IsoCartXForms* iso = FxManager::Inst().Iso();
    if (!iso || (!mBeam->SkillShape().IsOne && !mBeam->MaxRangeTargetPos())) return std::nullopt;
    const Vector2 from = iso->isoToServerCoords(Vector2(source)), heading = mOwner.GetServerRotation();
    const float angle = mBeam->SkillShape().RelativeAngle, range = mBeam->MaxRange();
    const Vector2 turned(heading.x * std::cos(angle) - heading.y * std::sin(angle), heading.x * std::sin(angle) + heading.y * std::cos(angle));
    const Vector2 way = mBeam->SkillShape().IsOne ? turned : Normalized(mBeam->FirePos() - from), slot = from - mOwner.GetServerPos();
    const float along = dot(way, slot), root = along * along - (dot(slot, slot) - range * range);       // to the circle of its range around the ship
    return Vector3(iso->serverToIsoCoords(from + way * (std::sqrt(std::max(root, 0.f)) - along)), source.z);
}
// It cuts across what it hits, to and fro.
Vector3 BeamWeaponVisual::PointOn(const ICombatEntity& target, const Vector3& from) const {
    const Vector3 middle = target.DrawnPlace();
    const Vector2 way = Normalized(Vector2(middle - from)), across(-way.y, way.x);
    const float half = std::min(mDesc->TargetLineLen / 2, target.GetServerRadius() * 0.7f), sweep = std::fmod(mTime * mDesc->CutSpeed, 2.f);
    return middle + Vector3(across * (half * (2 * (sweep < 1 ? sweep : 2 - sweep) - 1)), 0);
}

// ---- A frame ----

void BeamWeaponVisual::Begin() {
    mFront = mBack = 0;
    mIsSeen = true;
    mFireSound = AudioEngine::Inst().GetSoundFromBankName("beamfire", mBeam.Get());
    mFireSound->SetPos(mOwner.DrawnPlace());
    AudioEngine::Inst().Play(mFireSound);
}
void BeamWeaponVisual::End() {
    mIsSeen = false;
    for (const std::vector<Ref<GfxShape>>& strokes : mStrokes)
        for (const Ref<GfxShape>& stroke : strokes) stroke->SetVisible(false);
    for (FxHandle& hit : mHits) hit.End();
    mHits.clear();
    if (const Ref<SoundInitParams> sound = std::exchange(mHitSound, nullptr)) sound->FadeOut();
    mSource.End();
    if (const Ref<SoundInitParams> sound = std::exchange(mFireSound, nullptr)) sound->FadeOut();
}

void BeamWeaponVisual::Update(float dt) {
    if (!mDesc || !mBeam || dt <= 0) return;
    if (!mIsSeen && !mBeam->Active()) return;
    const bool isActive = FindPoints() && mBeam->Active();
    mTime += dt;
    if (isActive && (!mIsSeen || mBack > 0)) Begin();
    if (!mIsSeen) return;
    mFront += mDesc->SpeedStart * dt;
    if (!isActive) mBack += mDesc->SpeedEnd * dt;
    ShowStrokes(dt);
    ShowEffects();
}

void BeamWeaponVisual::ShowStrokes(float dt) {
    float passed = 0;                                   // of the whole way
    for (size_t i = 0; i + 1 < mPoints.size(); ++i) {
        if (i == mStrokes.size()) mStrokes.push_back(GameFactory::Inst().CreateBeamShapes(mDesc));
        const Vector2 from(mPoints[i]), to(mPoints[i + 1]);
        const float length = std::max(distance(from, to), 1.f), begin = (mBack - passed) / length, end = (mFront - passed) / length;
        for (const Ref<GfxShape>& stroke : mStrokes[i]) {
            stroke->SetVisible(begin < 1 && end > 0);
            stroke->SetScale(GameFactory::ScaleOfBeams());
            stroke->SetLine(mix(from, to, std::clamp(begin, 0.f, 1.f)), mix(from, to, std::clamp(end, 0.f, 1.f)));
            stroke->Update(dt);
        }
        passed += length;
    }
    for (size_t i = mPoints.empty() ? 0 : mPoints.size() - 1; i < mStrokes.size(); ++i)
        for (const Ref<GfxShape>& stroke : mStrokes[i]) stroke->SetVisible(false);
    if (mBack >= passed) End();
}

void BeamWeaponVisual::ShowEffects() {
    constexpr float ONE_OF_MANY = 0.99f;                // several on one ship don't add up to white
    if (!mIsSeen || mPoints.empty()) return;
    const auto show = [](FxHandle& fx, std::string_view effect, const Vector3& place) {
        if (!fx.IsSet() && !effect.empty()) fx = FxManager::Inst().CreateFxObject(effect, Vector2(place), FxObject::UseViewport1);
        if (FxObject* found = fx.Get()) found->SetPosition(Vector2(place)), found->OwnRoom = ONE_OF_MANY;
    };
    if (mBack <= 0) show(mSource, mDesc->SourceFx, mPoints.front());
    else mSource.End();
    float passed = 0;
    for (size_t i = 1; i < mPoints.size(); ++i) {
        passed += distance(mPoints[i - 1], mPoints[i]);
        if (mFront < passed) break;
        if (mHits.size() < i) {
            mHits.emplace_back();
            if (i <= mHurt.size()) mHurt[i - 1]->AddHit(Vector2(mPoints[i]));
            if (!mHitSound) {
                mHitSound = AudioEngine::Inst().GetSoundFromBankName("beamhit", mBeam.Get());
                mHitSound->SetPos(mPoints[i]);
                AudioEngine::Inst().Play(mHitSound);
            }
        }
        show(mHits[i - 1], mDesc->TargetFx, mPoints[i]);
    }
}

}  // namespace qd
