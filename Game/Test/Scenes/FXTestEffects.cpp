#include "Game/Test/Scenes/FXTestEffects.h"
#include "Game/Test/Scenes/FXTestManager.h"
#include "Game/Views/CommonView.h"
#include "Game/Visual/GameFactory.h"
#include "Game/Visual/SceneBackground.h"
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
DESCRIBE(FXTestPlanet)
DESCRIBE(AutoRotater)
DESCRIBE(GlobalPositionLock)

void AutoRotater::OnFrame() {
    Object().SetLocalRotation(FromEuler({0, 0, rotationSpeed * TimeManager::GetDtScaled()}) * Object().LocalRotation());
}

void GlobalPositionLock::OnEnabled() { mSaved = Object().Position(); }

void GlobalPositionLock::OnFrame() { Object().SetPosition(mSaved); }

void FXTestEffect::BeginLoading() { mFx = FxManager::Inst().CreateFxObject(path, GetPosition()); }

void FXTestEffect::Place(FxObject& fx) const {
    fx.SetPosition(GetPosition());
    fx.Dir = GetForward() * 0.001f;  // turns the effect; the vector is so short that the effect doesn't move
}

void FXTestEffect::Run(float) {
    if (!mFx && repeats) BeginLoading();
    if (FxObject* fx = mFx.Get()) Place(*fx);
}

void FXTestProjectile::BeginLoading() {
    const int flags = (targetIsShip ? FxObject::TargetShip : 0)
        | (targetIsShip && sourceIsShip ? FxObject::UseViewport1 : 0) | (targetShielded ? FxObject::TargetShielded : 0);
    mFx = FxManager::Inst().CreateFxObject(path, GetPosition(), flags);
    FxObject* fx = mFx.Get();
    if (!fx) return;
    if (aoeSize > 0) fx->Intensity = aoeSize * FxObject::INTENSITY_BY_AOE;
    fx->ModAoESize = aoeSize;
    mTime = 0;
}

void FXTestProjectile::Run(float dt) {
    constexpr float LONG = 1000;  // seconds; the scene ends the projectile before that
    if (!mFx) BeginLoading();
    FxObject* fx = mFx.Get();
    if (!fx) return;
    Place(*fx);
    fx->SetLiveTime(LONG);
    mTime += dt;
    if (endsAfter <= 0 || mTime < endsAfter) return;
    static constexpr int ENDS[] = {FxObject::DeathTypeHit, FxObject::DeathTypeObstacle, FxObject::DeathTypeDistance};
    fx->Flags = (fx->Flags & ~FxObject::DeathTypeCustom) | ENDS[static_cast<size_t>(endMode)];
    fx->ProjectileWeaponImpactFx = hitObstacleEffectPath;
    fx->ObstacleCollisionDirection = hitObstacleNormal;
    fx->TimeToLive = 0;
}

// ---- Beams ----

void FXTestBeam::BeginLoading() {
    const Ref<const BeamWeaponParams> look = GameFactory::Inst().CreateBeamWeapon(path);
    if (look) mBeam = New<DrawnBeam>(look);
    mTime = 0;
}

void FXTestBeam::Cleanup() {
    SafeDispose(mBeam);
    mCharge.End();
}

void FXTestBeam::Run(float dt) {
    const Vector3 from(GetPosition(), 0);
    const float fires = (mTime += dt) - warmupTime;
    if (fires < 0 && !chargePath.empty() && !mCharge.IsSet())
        mCharge = FxManager::Inst().CreateFxObject(chargePath, Vector2(from), FxObject::UseViewport1);
    if (fires >= 0) mCharge.End();
    // The animation takes one second. Here it is stretched to the length of the warm-up.
    if (FxObject* charge = mCharge.Get()) {
        charge->SetPosition(Vector2(from));
        charge->TimeToLive = -fires;
        for (FxSprite& sprite : charge->Sprites) sprite.LifeTimeMultiplier = 1 / warmupTime;
    }
    const DrawnBeam::State state{.IsFiring = fires >= 0 && fires < fireTime,
        .IsBurst = burstDelayTime >= 0 && fires >= burstDelayTime,
        .Hits = hitTarget};
    mBeam->Update({from, from + Vector3(target, 0)}, state, dt);
    if (fires >= fireTime && !mBeam->IsSeen()) mTime = 0;
}

// ---- Squadrons ----

void FXTestStriker::BeginLoading() {
    mShown = New<Striker>(Define("STR_", path, "visual"), ShooterSide::OWN, GetPosition(), nullptr);
    mIsOut = false;
}

void FXTestStriker::Run(float dt) {
    using enum comms::ComponentState::FireStatus;
    StrikerState state{.Status = isLanding ? FS_LANDING : FS_BURST_DELAY,
        .Position = GetPosition(),
        .Slot = {GetPosition(), 0},
        .Health = health,
        .Fuel = 1,
        .IsActive = true,
        .IsLanded = false};
    if (!std::exchange(mIsOut, true)) state.Status = FS_BEFORE;
    if (attacks && !isLanding) state.Attacked = {GetPosition() + target, true};
    mShown->Update(state, dt, 0);
}

// ---- Backgrounds and planets ----

SceneBackground& FXTestBackground::Show() const {
    return GetManager()->Stage()->View().ShowBackground("GameAssets/" + backgroundPath, 0.03f);
}

void FXTestPlanet::BeginLoading() {
    constexpr int RINGS = 160;
    SceneBackground& sky = Show();
    sky.ShowPlanet(
        {.Name = path, .Light = light, .Speed = glm::radians(rotationSpeed), .ToStar = toStar, .Rings = RINGS},
        SceneBackground::Corner::NONE);
    sky.PlacePlanet(Vector2(0.5f), radius, 0);
}

void FXTestPlanet::Cleanup() {
    if (GetManager() && GetManager()->Stage()) Show();
}

}  // namespace qd
