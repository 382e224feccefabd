#include "Lib/Engine/Graphics/Fx/FxGang.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/GfxMesh.h"
#include "Platform/Base/Random.h"
#include "Platform/Templates/Template.h"

namespace qd {

static Vector3 ScaledToLength(const Vector3& vector, float size) {
    const float length = glm::length(vector);
    return length > 0.00001f ? vector * (size / length) : Vector3(0);
}

// ---- FxGang ----

FxGang::Member::Member() : Variation(Random::Shared().Unit() + 0.1f, Random::Shared().Unit() + 0.1f) {}

Ref<FxGang> FxGang::Make(const FxObjectEventParams& event, FxObject& parent) {
    if (event.Type == FxObjectEventParams::EventType::Swarm) return New<FxSwarm>(event.SwarmData, parent);
    if (event.Type == FxObjectEventParams::EventType::Boid) return New<FxBoid>(event.BoidData, parent);
    return nullptr;
}

FxGang::FxGang(FxObject& parent, const GangCore& core, const GangProjectile& projectile)
    : mParent(parent), mCore(core), mProjectile(projectile) {}

void FxGang::Dispose() {
    for (Member& member : mMembers) {
        member.Fx.End();
        SafeDispose(member.Model);
    }
    mMembers.clear();
    Disposable::Dispose();
}

Vector3 FxGang::ParentPosition() const { return {mParent.Pos, mParent.PosZ}; }

void FxGang::AddMembers(const Vector3& position) {
    mMembers.resize(static_cast<size_t>(
        std::max(mCore.Count + (GfxQualitySettings::Inst().ExtraGangMembers ? mCore.ExtraCountHigh : 0), 0)));
    for (Member& member : mMembers) {
        member.Position = position;
        member.Scale = mCore.MeshScale + Random::Shared().Unit() * mCore.MeshScaleRange;
        if (!mCore.FxObjectName.empty()) member.Fx = FxManager::Inst().CreateFxObject(mCore.FxObjectName, {});
    }
    if (!mCore.MeshName.empty())
        DataManager::Inst().Load("GameAssets/" + mCore.MeshName + "/params.template",
            DataManager::LoadedCall::Make<&FxGang::OnModelRecordLoaded>(this));
}

void FxGang::Begin(Member& member, const Vector3& position) {
    member.Position = position;
    member.Velocity = {};
    FxObject* fx = member.Fx.Get();
    if (!fx) return;
    fx->SetPosition(Vector2(position));
    fx->RestartTrail();
}

void FxGang::OnModelRecordLoaded(Ref<ZelObject> asset) {
    const auto* file = dynamic_cast<const Template*>(asset.Get());
    const Ref<VisualParams> params = file ? file->Root().Get<VisualParams>() : nullptr;
    if (!params) return;
    for (Member& member : mMembers) {
        member.Model = New<GfxMesh>();
        member.Model->Init("ships");
        member.Model->Load(
            params->GetState(VisualParams::STATE_NORMAL, mCore.MeshSkin).value_or(""), nullptr, mCore.MeshSkin);
    }
}

void FxGang::SetCurrentTargetType(TargetType value) {
    mCurrentTargetType = value;
    mTargetSwitchoverFactor = 0;
}

void FxGang::Update(float dt) {
    // splits long frames, since steering needs short steps
    for (constexpr float LONGEST = 1.0f / 30; dt > 0.001f; dt -= LONGEST) {
        const float step = std::min(dt, LONGEST);
        mTargetSwitchoverFactor = std::clamp(mTargetSwitchoverFactor + step * TargetSwitchoverSpeed, 0.0f, 1.0f);
        Simulate(step);
    }
    Render();
}

void FxGang::Render() {
    for (Member& member : mMembers) {
        FxObject* fx = member.Fx.Get();
        if (fx) {
            fx->SetVisible(mParent.IsVisible());
            fx->Intensity = mParent.Intensity * member.Intensity;
        }
        if (member.Model) member.Model->SetVisible(member.IsAlive());
        Place(member, fx);
    }
}

std::optional<Vector2> FxGang::AverageCenter() const {
    Vector2 sum{0};
    int alive = 0;
    for (const Member& member : mMembers) {
        if (!member.IsAlive()) continue;
        sum += Vector2(member.Position);
        ++alive;
    }
    return alive ? std::optional(sum / static_cast<float>(alive)) : std::nullopt;
}

FxHandle FxGang::FireProjectiles(const Vector2& target, int flags, float dt) {
    constexpr float LONGEST = 3;  // the longest time that a shot may fly, in seconds
    FxHandle last;
    for (const Member& member : mMembers) {
        if (!member.IsAlive() || Random::Shared().Unit() >= mProjectile.FxProjectileFrequency * dt) continue;
        const float time = distance(member.Position, member.Target) / mProjectile.FxProjectileSpeed;
        if (!(time < LONGEST)) continue;  // also excludes a speed of 0, which makes `time` infinite or NaN
        const FxHandle shot = FxManager::Inst().CreateFxObject(
            mProjectile.FxProjectileName, Vector2(member.Position), flags | FxObject::DeathTypeHit);
        FxObject* fx = shot.Get();
        if (!fx) continue;
        fx->PosZ = member.Position.z;
        fx->SetLiveTime(time);
        fx->SetTarget(target + (member.Variation - 0.5f) * mProjectile.TargetRadius);
        last = shot;
    }
    return last;
}

// ---- FxSwarm ----

FxSwarm::FxSwarm(const FxObjectEventSwarmParams& params, FxObject& parent)
    : FxGang(parent, params.Core, params.Projectile), mParams(params) {
    VisibleMembersOnDead = 1;
    AddMembers(ParentPosition());
}

void FxSwarm::InitPositions(const Vector3& position) {
    for (Member& member : mMembers) Begin(member, position);
}

void FxSwarm::SetCurrentTargetType(TargetType value) {
    const float factor = mTargetSwitchoverFactor;
    FxGang::SetCurrentTargetType(value);
    mTargetSwitchoverFactor = factor;
    for (Member& member : mMembers) member.Offset = member.Position - ParentPosition();
}

Vector3 FxSwarm::TargetOf(Member& member, size_t index) const {
    const Vector3 parent = ParentPosition(), way(mParent.Dir, 0);
    const Vector2 spread = (member.Variation - 0.5f) * mParams.ParentOffsetRadius;
    switch (CurrentTargetType()) {
        case TargetType::Parent: member.Offset = {}; return parent;
        case TargetType::ParentVariation: return (parent + Vector3(spread, 0) + member.Position) * 0.5f;
        case TargetType::OrbitParent2D: {
            const float angle = 360 / static_cast<float>(mMembers.size()) * static_cast<float>(index)
                + mFollowAngleOffset * member.Variation.x;
            const Vector3 around = way == Vector3(0) ? AXIS_Z : AngleAxis(angle, way) * AXIS_Z;
            return parent + around * spread.x + ScaledToLength(way, spread.x);
        }
    }
    return {};
}

void FxSwarm::Simulate(float dt) {
    constexpr float LANDING_DISTANCE = 20;
    for (size_t i = 0; i < mMembers.size(); ++i) {
        Member& member = mMembers[i];
        const Vector3 target = TargetOf(member, i), old = ParentPosition() + member.Offset;
        member.Target = old + (target - old) * mTargetSwitchoverFactor;
        if (CurrentSimulationType == SimulationType::Follow) {
            member.Velocity = Vector3(mParent.Dir, 0);
            member.Position += (member.Target - member.Position) * std::min(FOLLOW_REACTION_SPEED * dt, 1.0f);
            continue;
        }
        const Vector3 steered = member.Velocity
            + ScaledToLength(member.Target - member.Position, mParams.SimulationReactionSpeed * 30 * dt);
        member.Velocity = ScaledToLength(steered, mParams.SimulationSpeed);
        if (CurrentSimulationType == SimulationType::Simulate) member.Target = member.Position + member.Velocity * dt;
        member.Position += member.Velocity * (dt * 0.4f);
        if (CurrentSimulationType != SimulationType::StopAtTarget
            || distance(member.Position, member.Target) >= LANDING_DISTANCE)
            continue;
        member.Position = member.Target;
        member.Intensity = 0;
    }
    mFollowAngleOffset += mParams.FollowRotationSpeed;
}

void FxSwarm::Place(Member& member, FxObject* fx) {
    if (!fx) return;
    fx->SetPosition(Vector2(member.Position));
    fx->PosZ = member.Position.z;
    fx->Dir = Vector2(member.Velocity) * 0.0001f;  // long enough to turn the effect, but too short to move it visibly
}

// ---- FxBoid ----

FxBoid::FxBoid(const FxObjectEventBoidParams& params, FxObject& parent)
    : FxGang(parent, params.Core, params.Projectile), mParams(params), mSmoothPosition(ParentPosition()),
      mAction(params.Move), mTargetAction(params.Move) {
    mAction.Lerp(params.Move, params.Move, 1);
    AddMembers({});
    for (Member& member : mMembers) member.Intensity = 0;
}

void FxBoid::InitPositions(const Vector3& position) {
    ForceStraightToHull = false;
    mSmoothPosition = position;
    for (Member& member : mMembers) {
        if (member.Intensity >= 0.5f) continue;
        Begin(member,
            position
                + Vector3(Random::Shared().InsideUnitCircle<Vector2>() * static_cast<float>(mCore.SpawnRadius), 0));
        member.Intensity = 1;
    }
}

void FxBoid::SetCurrentActionType(ActionType value) {
    FxGang::SetCurrentActionType(value);
    mActionBlend = 0;
    if (value == ActionType::Attack) mTargetAction = mParams.Attack;
    else mTargetAction = value == ActionType::Idle ? mParams.Idle : mParams.Move;
    mAction.Activate();
}

void FxBoid::Simulate(float dt) {
    constexpr float BLEND_SPEED = 0.05f, SMOOTHING = 0.03f;
    if (mActionBlend < 1) {
        mActionBlend = std::min(mActionBlend + BLEND_SPEED * dt, 1.0f);
        mAction.Lerp(mAction, mTargetAction, mActionBlend);
    }
    mAction.Update(dt);
    if (ForceStraightToHull) return FlyHome(dt);
    const Vector3 parent = ParentPosition();
    mSmoothPosition += (parent - mSmoothPosition) * SMOOTHING;
    for (Member& member : mMembers) {
        if (!member.IsAlive()) continue;
        member.Target = parent;
        member.Velocity = Vector3(Vector2(member.Velocity) + Steering(member), 0);
        if (length(member.Velocity) > mAction.MaxVelocity)
            member.Velocity = ScaledToLength(member.Velocity, mAction.MaxVelocity);
        member.Position += member.Velocity * dt;
        if (std::abs(mAction.OrbitFormationFactor) > 0.00001f)
            member.Position += (OrbitOf(member) - member.Position)
                * std::clamp(mAction.OrbitFormationFactor, 0.0f, 1.0f);
    }
}

void FxBoid::FlyHome(float dt) {
    const Vector3 parent = ParentPosition();
    for (Member& member : mMembers) {
        if (!member.IsAlive()) continue;
        member.Target = parent;
        const Vector2 way(parent - member.Position);
        const float left = length(way);
        const Vector2 turned = glm::mix(Vector2(member.Velocity), way, std::min(180 * dt, 1.0f));
        member.Velocity = ScaledToLength(Vector3(turned, 0), std::min(left, mAction.MaxVelocity));
        member.Position += member.Velocity * dt;
        if (left >= 0.5f * mAction.MaxVelocity) continue;
        member.Intensity = 0;
        ForceStraightToHull = false;
    }
}

Vector2 FxBoid::Steering(const Member& member) const {
    const Vector3 way = mSmoothPosition - member.Position;
    const Vector3 follow = way * length(way) * 0.001f;
    Vector3 separation{0}, alignment{0};
    int neighbours = 0;
    const bool isAlone = std::abs(mAction.AlignmentFactor) <= 0.00001f
        && std::abs(mAction.SeparationFactor) <= 0.00001f;
    for (const Member& other : mMembers) {
        if (isAlone || &other == &member || !other.IsAlive()) continue;
        const Vector3 between = other.Position - member.Position;
        const float square = dot(between, between);
        if (square < mAction.SeparationRadiusSquared) separation -= between;
        if (square >= mAction.AlignmentRadiusSquared) continue;
        alignment += other.Velocity;
        ++neighbours;
    }
    if (neighbours) alignment /= static_cast<float>(neighbours);
    alignment -= member.Velocity;
    return Vector2(
        mAction.FollowFactor * follow + mAction.SeparationFactor * separation + mAction.AlignmentFactor * alignment);
}

Vector3 FxBoid::OrbitOf(const Member& member) const {
    const Vector3 out(Vector2(member.Position - mSmoothPosition), 0);
    return mSmoothPosition
        + ScaledToLength(out, mAction.OrbitRadiusAnimated + member.Variation.x * mAction.OrbitSpread);
}

void FxBoid::Place(Member& member, FxObject* fx) {
    if (!member.IsAlive()) return;
    if (member.Model) {  // members with a model fly on a plane that the camera sees at an angle
        const IsoCartXForms* iso = FxManager::Inst().Iso();
        const float tilt = iso ? glm::degrees(iso->ViewAngleRad()) : 0, flat = iso ? iso->ViewAngleSin() : 1;
        const float heading = glm::degrees(std::atan2(member.Velocity.x, -member.Velocity.y / flat));
        member.Model->SetTransform(
            {Vector2(member.Position), DEPTH}, Vector3(member.Scale), FromEuler({180 - tilt, 0, -heading}));
    }
    if (!fx) return;
    fx->SetPosition(Vector2(member.Position));
    fx->PosZ = DEPTH;
    fx->Dir = Vector2(member.Velocity) * 0.0001f;  // long enough to turn the effect, but too short to move it visibly
    fx->Intensity *= mAction.FxIntensity;
}

}  // namespace qd
