#include "Game/Test/Scenes/FXTestEffects.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Game/Views/CommonView.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(FXTestEffect)
DESCRIBE(FXTestProjectile)
DESCRIBE(FXTestBeam)
DESCRIBE(FXTestStriker)
DESCRIBE(FXTestBackground)
DESCRIBE(AutoRotater)

void AutoRotater::OnFrame() { Object().SetLocalRotation(FromEuler({0, 0, rotationSpeed * TimeManager::GetDt()}) * Object().LocalRotation()); }

void FXTestEffect::BeginLoading() { mFx = FxManager::Inst().CreateFxObject(path, GetPosition()); }
void FXTestEffect::Place(FxObject& fx) const {
    fx.SetPosition(GetPosition());
    fx.Dir = GetForward() * 0.001f;                     // it looks there, and stays
}
void FXTestEffect::Run(float) {
    if (!mFx && repeats) BeginLoading();
    if (FxObject* fx = mFx.Get()) Place(*fx);
}

void FXTestProjectile::BeginLoading() {
    const int flags = (targetIsShip ? FxObject::TargetShip : 0) | (targetIsShip && sourceIsShip ? FxObject::UseViewport1 : 0) | (targetShielded ? FxObject::TargetShielded : 0);
    mFx = FxManager::Inst().CreateFxObject(path, GetPosition(), flags);
    FxObject* fx = mFx.Get();
    if (!fx) return;
    if (aoeSize > 0) fx->Intensity = aoeSize * FxObject::INTENSITY_BY_AOE;
    fx->ModAoESize = aoeSize;
}
void FXTestProjectile::Run(float) {
    constexpr float LONG = 1000;                        // seconds
    FxObject* fx = mFx.Get();
    if (!fx) return;
    Place(*fx);
    fx->SetLiveTime(LONG);
    if (!hasEnded) return;
    static constexpr int ENDS[] = {FxObject::DeathTypeHit, FxObject::DeathTypeObstacle, FxObject::DeathTypeDistance};
    fx->Flags = (fx->Flags & ~FxObject::DeathTypeCustom) | ENDS[static_cast<size_t>(endMode)];
    fx->ProjectileWeaponImpactFx = hitObstacleEffectPath;
    fx->ObstacleCollisionDirection = hitObstacleNormal;
    fx->TimeToLive = 0;
}

// ---- Beams ----

void FXTestBeam::BeginLoading() {
    mBeam = GameFactory::Inst().CreateBeamWeapon(path);
    if (mBeam) mStrokes = GameFactory::Inst().CreateBeamShapes(mBeam);
    mTime = 0;
}
void FXTestBeam::Cleanup() {
    SafeDispose(mStrokes);
    mStrokes.clear();
    mTrigger.End();
    mHit.End();
    mBeam = nullptr;
}
void FXTestBeam::Run(float dt) {
    const float length = std::max(glm::length(target), 1.f), since = (mTime += dt) - warmupTime;
    const float front = since * mBeam->SpeedStart / length, back = (since - fireTime) * mBeam->SpeedEnd / length;
    const Vector2 from = GetPosition(), to = from + target;
    for (const Ref<GfxShape>& stroke : mStrokes) {
        stroke->SetVisible(front > 0 && back < 1);
        stroke->SetLine(mix(from, to, std::clamp(back, 0.f, 1.f)), mix(from, to, std::clamp(front, 0.f, 1.f)));
        stroke->Update(dt);
    }
    const auto show = [](FxHandle& fx, std::string_view effect, const Vector2& place, bool isSeen) {
        if (!isSeen || effect.empty()) return fx.End();
        if (!fx) fx = FxManager::Inst().CreateFxObject(effect, place, FxObject::TargetShip);
        if (FxObject* shown = fx.Get()) shown->SetPosition(place);
    };
    show(mTrigger, mBeam->TriggerFx, from, front > 0 && back <= 0);
    show(mHit, mBeam->TargetFx, to, front >= 1 && back < 1);
    if (back >= 1) mTime = 0;
}

// ---- Squadrons ----

void FXTestStriker::Run(float dt) {
    FXTestEffect::Run(dt);
    FxObject* fx = mFx.Get();
    if (!fx || !fx->Gang) return;
    FxGang& gang = *fx->Gang;
    const auto alive = static_cast<size_t>(std::ceil(std::clamp(health, 0.f, 1.f) * static_cast<float>(gang.Members().size())));
    for (size_t i = 0; i < gang.Members().size(); ++i) gang.Members()[i].Intensity = i < alive ? 1 : 0;
    const bool fights = attacks && !isLanding;
    gang.CurrentSimulationType = isLanding ? FxGang::SimulationType::StopAtTarget : FxGang::SimulationType::Simulate;
    if (const auto at = isLanding ? FxGang::TargetType::Parent : fights ? FxGang::TargetType::ParentVariation : FxGang::TargetType::OrbitParent2D; gang.CurrentTargetType() != at)
        gang.SetCurrentTargetType(at);
    if (const auto does = fights ? FxGang::ActionType::Attack : FxGang::ActionType::Idle; gang.CurrentActionType() != does) gang.SetCurrentActionType(does);
    if (fights) gang.FireProjectiles(GetPosition() + target, FxObject::TargetShip, dt);
}

void FXTestBackground::BeginLoading() { GetManager()->Stage()->View().ShowBackground("GameAssets/" + backgroundPath, 0.03f); }

}  // namespace qd
