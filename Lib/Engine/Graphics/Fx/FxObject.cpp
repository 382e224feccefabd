/*
 * Runs an effect from its start to its end: a reusable object moves, starts the timed events of
 * its description and turns the resulting sprites into quads. `Reset` prepares the object, and its
 * lifetime and direction have to be set after that. `Update` first finds the new position, then
 * starts the events that are due, so new sprites and trails begin where the effect now is. `Draw`
 * works from the sprites left by these events, drops those that are too old and writes the rest
 * into shared batches. Ending means raising the flag `Dead`; handles compare numbers, so they
 * notice when the object has moved on to another effect.
 */
#include "Lib/Engine/Graphics/Fx/FxObject.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/Fx/FxDescr.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxSpriteAtlasInstance.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Base/Random.h"
#include <numbers>

namespace qd {

static constexpr float RADIANS = std::numbers::pi_v<float> / 180;
static constexpr float LAST_MOMENT = 0.001f;  // Seconds. An effect ends if less time is left.

static float RandomUnit() { return Random::Shared().Range(0.0f, 1.0f); }

static Vector2 RandomSides() { return {Random::Shared().Range(-1.0f, 1.0f), Random::Shared().Range(-1.0f, 1.0f)}; }

// Too short a time isn't divided by, so 0 seconds can't give an infinite velocity. A way of 10 in
// 2 seconds gives 5; in 0 seconds it gives 10.
static Vector2 VelocityTo(const Vector2& way, float seconds) { return seconds > LAST_MOMENT ? way / seconds : way; }

// ---- FxHandle ----

FxHandle::FxHandle(FxObject& object) : mObject(&object), mInternalId(object.InternalId()) {}

FxObject* FxHandle::Get() const {
    // The number is tested first, so an empty handle, whose number is 0, never touches `mObject`.
    // `Dispose` sets the object's number to 0, which makes older handles return null.
    return mInternalId && mObject->InternalId() == mInternalId ? mObject.Get() : nullptr;
}

void FxHandle::End() {
    if (FxObject* object = Get()) object->Flags |= FxObject::Dead;
    *this = {};
}

// The owner of the effect's lights, which is destroyed when the effect ends. The `FxObject` itself is used again for
// other effects.
struct FxObject::Light : ZelObject, IFxLightObject {
    explicit Light(const FxObject& owner) : mOwner(owner) {}

    // Read from the owner on each call, so the light moves along with the effect. Its depth is
    // `LightDepth`, not the `PosZ` of the sprites.
    Vector3 GetLightPosition() const override { return {mOwner.Pos, mOwner.LightDepth}; }

    bool IsLightFinished() const override { return mOwner.Flags & Dead; }

    bool IsLightVisible() const override { return mOwner.IsVisible(); }

    const FxObject& mOwner;
};

// ---- Beginning and ending ----

void FxObject::Reset(Ref<FxDescr> descr, uint32_t internalId) {
    // Sprites, trail, particles, gang, path, light and sounds aren't cleared here. `Dispose` does
    // that, so a used object must go through it before it gets a new description.
    mDescr = std::move(descr);
    mInternalId = internalId;
    // Replaces the old flags, including `Dead`. Additional flags must therefore be set after
    // `Reset`.
    Flags = mDescr->Params().Flags;
    Pos = Dir = ObstacleCollisionDirection = {};
    // With `TimeToLive` still at 0, the first `Update` ends the effect, unless it has
    // `UserSequencerTime`.
    PosZ = LightDepth = TimeToLive = TotalLiveTime = SequencerTime = ModAoESize = mEmissionRate = mTriggerStartTime = 0;
    Intensity = IntensityMultiplier = AlphaMultiplier = OwnCrowdScale = 1;
    InViewFrustum = mIsVisible = mIsParentVisible = true;
    PendingTriggerNumber = mPreviousTrigger = mCurrentTrigger = Depth = 0;
    mNextEvent = 0;
    mParent = {};
}

void FxObject::Dispose() {
    Flags |= Dead;
    mInternalId = 0;
    StopFlyingSound();
    HitSound = RicochetSound = nullptr;
    ProjectileWeaponImpactFx.clear();
    DropPath();
    // Sprites and random frames point to events inside the description, so they go before `mDescr`
    // is released at the end.
    Sprites.clear();
    mRandomFrames.clear();
    mTrail.Reset();
    mLight = nullptr;
    SafeDispose(Gang);
    for (FxEngineParticleSystem& particles : mParticles) particles.Reset();
    mParticles.clear();
    mDescr = nullptr;
}

const FxObjectDescrParams* FxObject::Params() const { return mDescr ? &mDescr->Params() : nullptr; }

// With an own scale of 0.5 and a manager's scale of 0.6 the result is 0.3, or 0.5 if the effect
// has `Matters`.
float FxObject::CrowdScale() const { return OwnCrowdScale * (Flags & Matters ? 1 : FxManager::Inst().CrowdScale()); }

// Also true if no sprite is due at the very beginning, because the first event is of another type
// or comes later. An effect whose first sprite belongs at time 0 gives false until that sprite
// exists.
bool FxObject::IsSpritesCreated() const {
    if (!Sprites.empty()) return true;
    if (!mDescr || mDescr->Events.empty()) return false;
    const FxObjectEventParams& first = *mDescr->Events[0].Params;
    return first.Type != FxObjectEventParams::EventType::Sprite || first.Time > 0;
}

// `TimeToLive` must be set before, because the velocity is chosen so that the effect arrives when
// its time is up.
void FxObject::SetTarget(const Vector2& target) { Dir = VelocityTo(target - Pos, TimeToLive); }

void FxObject::Update(float dt) {
    const Vector2 from = Pos;
    // The last move covers just the time that is left: with 0.01 seconds left and a `dt` of 0.016,
    // the effect moves for 0.01 and doesn't fly past its target.
    const float step = std::min(TimeToLive, dt);
    TimeToLive = std::max(TimeToLive - dt, 0.0f);
    FollowParent();
    if (!(Flags & TrackParentPosition)) {
        if (HasPath()) {
            // With 0.5 of 2 seconds left, this is the point at 0.75 of the path. Without a total
            // time it is the end.
            Pos = mPath.Evaluate(TotalLiveTime > 0 ? 1 - TimeToLive / TotalLiveTime : 1);
            // On a path, `Dir` is the way covered in this frame, not a velocity. Use it for the
            // direction, not to predict positions.
            Dir = Pos - from;
        } else {
            Pos += Dir * step;
        }
    }
    UpdateEvents(Flags & UserSequencerTime ? dt : step, from);
    // Comes after the events, so that sprites created in this frame are placed on the line at
    // once.
    if (Flags & LensFlare) UpdateLensFlare();

    if (FlyingSound)
        if (SoundObject* sound = FlyingSound->Sound().Get()) sound->OnPosChanged(Pos.x, Pos.y);
    mTrail.Update(*this, dt);
    if (Gang) Gang->Update(dt);
    for (FxEngineParticleSystem& particles : mParticles) particles.Update(*this);
    // Effects with `UserSequencerTime` don't run out here. They last until `Dead` is set in
    // another way, such as by `FxHandle::End`.
    if (!(Flags & UserSequencerTime) && TimeToLive <= LAST_MOMENT) {
        Flags |= Dead;
        EndWithSuccessor();
    }
}

void FxObject::FollowParent() {
    // Tells an effect whose parent has ended from one that never had a parent; `Get` gives null
    // for both.
    const bool hasParent = mParent.IsSet();
    const FxObject* parent = mParent.Get();
    if (parent) {
        mIsParentVisible = parent->IsVisible();
        if (Flags & TrackParentPosition) Pos = parent->Pos;
        if (Flags & LensFlare) Intensity = parent->Intensity;
    } else if (hasParent && Flags & ShowWhenParentDead) {
        Intensity = 1;
        mIsParentVisible = true;
        // Forgetting the parent makes this branch run once, so an `Intensity` that is set later
        // isn't overwritten in each frame.
        mParent = {};
    } else if (hasParent) {
        // `Update` tests the remaining time after this call, so the effect ends in the same frame.
        TimeToLive = 0;
    }
}

// ---- Flying along a path ----

void FxObject::InitPath(const Vector2& target) {
    const FxObjectDescrParams* params = Params();
    // Without a path, `Update` moves the effect straight along `Dir`. That is also the result if
    // the curvature is too small.
    DropPath();
    if (!params || params->Curvature <= 0.01f) return;
    const auto part = [&](float fixed) { return params->UseRandomVariation ? RandomUnit() : fixed; };
    const auto aside = [](const Vector2& way) { return Vector2(-way.y, way.x); };
    // the sooner the effect ends, the less its path is bent
    const float x = std::clamp((TimeToLive - 0.7f) / 1.3f, 0.0f, 1.0f), bend = x * x * (3 - 2 * x) * params->Curvature;
    // `bend` is 0 up to 0.7 seconds of life, half of `Curvature` at 1.35 and all of it from 2
    // seconds. Without random variation the factor is -0.25: from (0, 0) to (100, 0) with a `bend`
    // of 1, `first` is (33, 0) and `second` is (33, -8.25).
    const Vector2 first = mix(Pos, target, 0.33f), second = first + aside(first - Pos) * bend * (part(0.25f) - 0.5f);
    // The fixed factor is +0.375 here, so the path swings to the other side and becomes an S.
    // Random factors lie between -0.25 and 0.25, and can bend it to either side.
    const Vector2 half = mix(second, target, 0.5f),
                  third = half + aside(half - second) * bend * (part(1.25f) * 0.5f - 0.25f);
    mPath.Points.assign({Pos, second, third, target});
    // Takes the velocity from `SetTarget`, which therefore has to be called before `InitPath`.
    mPath.StartTangent = mPath.EndTangent = Dir;
}

// ---- Events ----

void FxObject::UpdateEvents(float dt, const Vector2& from) {
    if (!mDescr) return;
    std::vector<FxEvent>& events = mDescr->Events;
    const Ref<FxDescr> kept = mDescr;  // an event may end all effects
    // Events must be sorted by time, since the loop stops at the first one that isn't due. At a
    // `SequencerTime` of 0.1 and a `dt` of 0.016, those before 0.116 are started.
    while (mNextEvent < events.size() && events[mNextEvent].Params->Time < SequencerTime + dt) {
        FxEvent& event = events[mNextEvent];
        // The event isn't passed over, so it is tried again in the next `Update`. Later events
        // wait too, which keeps their order, while the time runs on.
        if (event.ShowsPicture() && event.Prepare() == FxEvent::State::LOADING) break;
        ++mNextEvent;
        // `mNextEvent` has already advanced, so an event that this quality leaves out doesn't hold
        // up the others.
        if (!FxManager::Inst().Shows(event.Params->Quality)) continue;
        if (event.Params->Type == FxObjectEventParams::EventType::TimeAdjust) {
            const FxObjectEventTimeAdjustParams& jump = event.Params->TimeAdjustData;
            SequencerTime = std::lerp(jump.NewTimeStart, jump.NewTimeEnd, RandomUnit());
            const auto next = std::ranges::find_if(
                events, [this](const FxEvent& later) { return later.Params->Time >= SequencerTime; });
            // A jump back makes the events from the new time on start again.
            mNextEvent = static_cast<size_t>(next - events.begin());
            // Leaves the rest for the next `Update`. An event that jumps back to before itself
            // would otherwise keep this loop running.
            return;
        }
        Start(event);
        // If the event ended this effect, `mDescr` is null, or belongs to the next effect if the
        // object is already in use again. The code below must not touch it then.
        if (mDescr != kept) return;
    }
    EmitWorldEvents(dt, from);
    if (!(Flags & UserSequencerTime)) SequencerTime += dt;
}

void FxObject::Start(FxEvent& event) {
    using EventType = FxObjectEventParams::EventType;
    const FxObjectEventParams& params = *event.Params;
    switch (params.Type) {
        case EventType::Sprite:
            // A sprite whose picture couldn't be prepared is left out for good. Sprites of shields
            // need a shielded target.
            if (event.Is == FxEvent::State::READY && (!event.IsShield || Flags & TargetShielded)) AddSprite(event);
            break;
        case EventType::FxObject: AddChildren(params); break;
        case EventType::CameraShake:
            FxManager::Inst().CameraShakeCallbackFunction(
                params.CameraShakeData.Intensity, params.CameraShakeData.Decay);
            break;
        case EventType::Trail:
            if (event.Is == FxEvent::State::READY) mTrail.Init(event, *this);
            break;
        case EventType::Swarm:
        case EventType::Boid:
            SafeDispose(Gang);
            Gang = FxGang::Make(params, *this);
            break;
        case EventType::EngineParticleSystem: {
            // After a jump back in time the same event starts again. Its old particle system is
            // then replaced instead of running beside the new one.
            const auto known = std::ranges::find(mParticles, &params, &FxEngineParticleSystem::Event);
            if (known != mParticles.end()) {
                known->Reset();
                mParticles.erase(known);
            }
            mParticles.emplace_back(params, *this);
            break;
        }
        case EventType::Light:
            // Several light events of an effect share one owner, so they move and end together.
            if (!mLight) mLight = New<Light>(*this);
            FxManager::Inst().Lighting.AddLight(PartOf(mDescr.Header(), params.LightData), mLight);
            break;
        // `UpdateEvents` carries out time jumps itself and doesn't pass them on to here.
        case EventType::TimeAdjust:
        case EventType::None: break;
    }
}

FxSprite::FxSprite(const FxEvent& event, float now) : Event(&event), BirthTime(now) {
    const FxObjectEventSpriteParams& data = event.Params->SpriteData;
    // Makes the sprite age more slowly, so it lasts longer and its keyframes are stretched. With a
    // `LifeTime` of 1 and 0.5 added, the multiplier is 1 / 1.5, and the sprite lives for 1.5
    // seconds.
    if (data.LifeTimeRange > 0.05f)
        LifeTimeMultiplier = event.LifeTime / (event.LifeTime + RandomUnit() * data.LifeTimeRange);
    // Swapped because `x` of a sprite's offset points ahead and `y` aside, while in the event `y`
    // points ahead.
    Offset = {event.Params->Offset.y, event.Params->Offset.x, data.OffsetZ};
    if (data.OffsetRange.x > 0.01f || data.OffsetRange.y > 0.01f) {
        const Vector2 random = RandomSides() * data.OffsetRange;
        Offset += Vector3(random.y, random.x, 0);
    }
    if (event.ScaleSpread() > 0.05f) Scale = data.ScaleRangeStart + RandomUnit() * event.ScaleSpread();
    if (std::abs(data.RotationRange) > 1) {
        const float angle = Random::Shared().Range(-1.0f, 1.0f) * data.RotationRange * RADIANS;
        // Kept as cosine and sine, so that `DrawSprite` needs no trigonometry unless a keyframe
        // has an angle of its own.
        Turn = {std::cos(angle), std::sin(angle)};
    }
}

void FxObject::AddSprite(const FxEvent& event) {
    // Decided once, at birth: the sprite stays with its kind of batch even if the crowd scale
    // changes later.
    Sprites.emplace_back(event, FxManager::Time).IsOfCrowd = CrowdScale() < 1;
    const int frames = static_cast<int>(event.Frames.size());
    // Chosen once for each event of this effect. Its sprites share the first frame, and the
    // animation doesn't flicker.
    if (event.Params->SpriteData.RandomiseUVAnimationOffset
        && std::ranges::find(mRandomFrames, &event, &std::pair<const FxEvent*, int>::first) == mRandomFrames.end())
        mRandomFrames.emplace_back(&event, Random::Shared().Range(0, frames - 1));
}

void FxObject::AddChildren(const FxObjectEventParams& event) {
    using TargetType = FxObjectEventFxObjectParams::TargetType;
    constexpr int MAX_DEPTH = 8;  // prevents endless chains of effects that create each other
    const FxObjectEventFxObjectParams& data = event.FxObjectData;
    const bool follows = data.Target != TargetType::TargetParent && data.Target != TargetType::TargetRandom;
    // Children that fly on their own need high quality; those that follow this effect are created
    // at any level.
    if (Depth >= MAX_DEPTH || (!follows && GfxQualitySettings::Inst().FxObjects != GfxQuality::Level::High)) return;
    const Ref<FxDescr> descr = FxManager::Inst().GetDescr(data.FxObjectName);
    for (int i = 0; descr && i < data.Count; ++i) {
        FxObject& child = *FxManager::Inst().CreateFxObject(descr, Pos).Get();
        // Must be set before the child's events run below, because they can create children too.
        child.Depth = Depth + 1;
        child.PosZ = PosZ;
        child.LightDepth = LightDepth;
        child.mIsVisible = mIsVisible;
        // Other flags come from the child's own description.
        child.Flags |= Flags & (TargetShielded | UseViewport1 | Matters);
        if (data.Target == TargetType::TargetRandom) {
            // The same random way serves for start and flight, so children fly outwards. For a
            // `way` of (0.5, 0), a source radius of 2 and a target radius of 10, the child starts
            // 1 from the middle and flies 5 further.
            const Vector2 way = RandomSides() * 0.5f;
            child.SetLiveTime(data.LifeTime);
            child.Pos += event.Offset + way * data.SourceRadius;
            child.Dir = VelocityTo(way * data.TargetRadius, data.LifeTime);
        } else if (data.Target == TargetType::TargetParent) {
            // On a path the end point is taken, since `Dir` is no velocity there.
            Vector2 target = HasPath() ? Vector2(mPath.GetEndX(), mPath.GetEndY()) : Pos + Dir * TimeToLive;
            float part = 0.5f;
            if (mDescr->Params().UseRandomVariation) part = RandomUnit();
            else if (data.Count > 1) part = static_cast<float>(i) / static_cast<float>(data.Count - 1);
            if (data.TargetRadius > 0.01f) target += (part - 0.5f) * data.TargetRadius;
            child.TimeToLive = std::max(TimeToLive + (RandomUnit() - 0.5f) * data.LifeTimeRange, 0.0f);
            // Never less than the child's own time, so its progress on the path can't be negative.
            // A child with 1.8 of 2 seconds begins at 0.1 of the path.
            child.TotalLiveTime = std::max(TimeToLive, child.TimeToLive);
            child.SetTarget(target);
            child.InitPath(target);
            child.Flags |= DeathTypeDistance;
            child.SetParent(*this);
        } else {
            // Starts the events of the first moment now, so the child doesn't have to wait for its
            // own `Update` to show something.
            child.UpdateEvents(0.01f, Pos);
            child.SetParent(*this);
            child.SetLiveTime(data.LifeTime);
            child.Flags |= TrackParentPosition;
        }
    }
}

// Creates sprites at even distances on the path from `from` to the current position. They don't move with the effect.
void FxObject::EmitWorldEvents(float dt, const Vector2& from) {
    // Only true for objects such as `left` below. They hold the sprites that an effect leaves behind, and create no
    // more.
    if (mNextEvent > mDescr->Events.size()) return;
    if (mDescr->WorldEvents.empty() || Intensity <= 0.001f
        || GfxQualitySettings::Inst().FxWorldEvents < GfxQuality::Level::Medium)
        return;
    // Fractions are carried over: a rate of 30 and a `dt` of 0.05 give 1.5, so one sprite is
    // created now and 0.5 stays for the next frame.
    mEmissionRate += mDescr->Params().EmissionRate * dt;
    const float count = std::floor(mEmissionRate);
    if (count < 1) return;
    mEmissionRate -= count;
    FxObject& left = FxManager::Inst().GetUnusedFxObject(mDescr);
    // Beyond the end of the list, so `UpdateEvents` starts no events for this object and the test
    // above stops it from emitting.
    left.mNextEvent = ~size_t(0);
    left.SetVisible(IsVisible());
    left.Flags |= Flags & Matters;
    left.Pos = Pos;
    left.PosZ = PosZ;
    // Small enough that the sprites hardly drift, yet it still gives `Ahead` a direction. A move
    // of 5 becomes 0.005 per second.
    left.Dir = (Pos - from) * 0.001f;
    const float step = distance(Pos, from) / count;
    for (FxEvent& event : mDescr->WorldEvents) {
        if (event.Params->Type != FxObjectEventParams::EventType::Sprite || event.Prepare() != FxEvent::State::READY)
            continue;
        for (float i = 0; i < count; ++i) {
            left.AddSprite(event);
            // Moves each further sprite back along the way: for 3 sprites on a way of 6 they lie
            // 0, 2 and 4 behind `Pos`.
            left.Sprites.back().Offset.x -= i * step;
            // The object must last as long as its longest-lived sprite, including the random
            // extension.
            left.SetLiveTime(std::max(left.TimeToLive, event.LifeTime / left.Sprites.back().LifeTimeMultiplier));
        }
    }
}

// Updates a lens flare: bright spots on a line from a light at `Pos` through the middle of the view. The distance
// between a spot and the middle of the view decides which frame of the picture the spot shows.
void FxObject::UpdateLensFlare() {
    const FxManager& manager = FxManager::Inst();
    const Vector2 way = Pos - manager.ScreenCenterInWorld;
    // Overwrites the position of the light, so `Pos` must be set again before the next `Update`,
    // by the parent or the owner.
    Pos = manager.ScreenCenterInWorld;
    Dir = way * 0.0001f;
    for (FxSprite& sprite : Sprites) {
        const float part = sprite.Event->Params->Offset.y;
        const Vector2 distance = abs(way * part) * manager.InvCameraView;
        sprite.Scale = manager.LensFlareSpriteScale;
        // A `part` of 1 lies on the light, 0 in the middle of the view, and a negative one on the
        // opposite side.
        sprite.Offset.x = length(way) * part;
        // The distance is disguised as an age: a spot at 0.3 is drawn like a sprite that is 0.3
        // seconds old, which selects its keyframe and frame.
        sprite.BirthTime = FxManager::Time - std::max(distance.x, distance.y);
    }
}

// ---- Effects that follow this one ----

FxObject* FxObject::Follow(std::string_view effect, int flags) const {
    FxObject* made = effect.empty() ? nullptr : FxManager::Inst().CreateFxObject(effect, Pos, flags).Get();
    if (!made) return nullptr;
    made->LightDepth = LightDepth;
    made->OwnCrowdScale = OwnCrowdScale;
    made->SetVisible(IsVisible());
    return made;
}

void FxObject::EndWithSuccessor() {
    if (!(Flags & DeathTypeCustom)) return;
    const int flags = (Flags & (TargetShielded | Matters)) | (Flags & TargetShip ? UseViewport1 : 0);
    // A hit takes precedence if both flags are set.
    if (Flags & DeathTypeObstacle && !(Flags & DeathTypeHit)) {
        Follow(ProjectileWeaponImpactFx, flags);
        return AddImpactOfObstacle(flags);
    }
    if (Flags & DeathTypeHit) {
        StopFlyingSound();
        for (const Ref<SoundInitParams>& sound : {HitSound, RicochetSound}) {
            if (!sound || !sound->IsValid) continue;
            sound->SetPos({Pos, 0});
            AudioEngine::Inst().Play(sound);
        }
    }
    if (!mDescr) return;
    FxObject* made = Follow(Flags & DeathTypeHit ? mDescr->Params().Hit : mDescr->Params().Miss, flags);
    if (made && ModAoESize > 0) made->Intensity = ModAoESize * INTENSITY_BY_AOE;
}

void FxObject::AddImpactOfObstacle(int flags) {
    const ObstacleImpactParams* impacts = FxManager::Inst().ObsImpactParams();
    // `Reset` leaves this direction at zero, and a zero vector can't be normalized.
    if (!impacts || dot(ObstacleCollisionDirection, ObstacleCollisionDirection) < 1e-10f) return;
    FxObject* made = Follow(impacts->GetImpactFXFromObstacleType("barrier"), flags);
    if (!made) return;
    made->Dir = Normalized(ObstacleCollisionDirection);
    // Must come after `Dir` is set and before the loop: it starts the first events, and without
    // them there would be no particle systems to turn yet.
    made->UpdateEvents(LAST_MOMENT, Pos);
    for (FxEngineParticleSystem& particles : made->mParticles) particles.SetRotationOffset({0, 0, 0.8f});
}

void FxObject::PlayFlyingSound() {
    if (!FlyingSound || !FlyingSound->IsValid) return;
    FlyingSound->SetPos({Pos, 0});
    AudioEngine::Inst().Play(FlyingSound);
}

void FxObject::StopFlyingSound() {
    // The member is emptied first, so a second call does nothing.
    if (const Ref<SoundInitParams> sound = std::exchange(FlyingSound, nullptr)) sound->Stop();
}

// ---- Sprites ----

struct FxSpriteLook {
    // Half the width and height, as `DrawSprite` goes this far from the center to either side.
    Vector2 Size;
    Vector3 Pos;
    Color32 Tint;
    float Angle;
};

namespace {

// The difference is an `int`, so it can be negative: from 200 to 100 with a part of 0.25 gives
// 175. `part` must be from 0 to 1, or the result may not fit into a byte.
uint8_t Blend(uint8_t from, uint8_t to, float part) {
    return static_cast<uint8_t>(static_cast<float>(from) + part * static_cast<float>(to - from));
}

FxSpriteLook LookOf(const FxObjectKeyframeParams& keyframe) {
    return {keyframe.Size, keyframe.Pos, keyframe.Color, keyframe.Angle};
}

inline FxSpriteLook Blend(const FxObjectKeyframeParams& from, const FxObjectKeyframeParams& to, float part) {
    return {mix(from.Size, to.Size, part), mix(from.Pos, to.Pos, part),
        {Blend(from.Color.r, to.Color.r, part), Blend(from.Color.g, to.Color.g, part),
            Blend(from.Color.b, to.Color.b, part), Blend(from.Color.a, to.Color.a, part)},
        std::lerp(from.Angle, to.Angle, part)};
}

FxSpriteLook LookAt(const FxObjectEventSpriteParams& data, float age) {
    using Wrap = FxObjectEventSpriteParams::KeyframeWrapType;
    // There must be at least one keyframe, and they must be sorted by time.
    const std::vector<FxObjectKeyframeParams>& keyframes = data.Keyframes;
    const float end = keyframes.back().Time;
    // less accurate than `std::fmod`, but much faster
    const auto within = [&](float length) {
        return age - length * static_cast<float>(static_cast<int64_t>(age / length));
    };
    if (data.KeyframeWrap == Wrap::Loop && end > 0) age = within(end);
    if (data.KeyframeWrap == Wrap::PingPong && end > 0) {
        // There and back takes twice the time: with an `end` of 1, an age of 1.3 becomes 0.7.
        age = within(2 * end);
        if (age > end) age = 2 * end - age;
    }
    // Guarantees that the search below stops at the last keyframe at the latest.
    if (age >= end) return LookOf(keyframes.back());
    if (!(age > keyframes[0].Time)) return LookOf(keyframes[0]);  // also if a server's wrong numbers made `age` a NaN
    size_t next = 1;
    while (keyframes[next].Time < age) ++next;
    const FxObjectKeyframeParams &from = keyframes[next - 1], &to = keyframes[next];
    // `from.Time` is less than `age` and `to.Time` isn't, so the divisor is above 0 even if
    // keyframes share a time.
    return Blend(from, to, (age - from.Time) / (to.Time - from.Time));
}

}  // namespace

Vector2 FxObject::Ahead() const { return dot(Dir, Dir) > 1e-7f ? normalize(Dir) : Vector2(0, -1); }

void FxObject::Draw(float now) {
    if (Sprites.empty()) return;
    // Hidden effects still go through the loop, so their sprites age and are removed as usual.
    const bool isDrawn = InViewFrustum && IsVisible(), hasOwnTime = Flags & SpriteUseObjectTime;
    const Vector2 ahead = Ahead();
    size_t kept = 0;
    for (size_t i = 0; i < Sprites.size(); ++i) {
        FxSprite& sprite = Sprites[i];
        const float age = hasOwnTime ? SequencerTime : (now - sprite.BirthTime) * sprite.LifeTimeMultiplier;
        if (age > sprite.Event->LifeTime) continue;
        if (isDrawn) DrawSprite(sprite, age, ahead);
        // Closes gaps in place and keeps the order: if the second of three sprites is too old, the
        // third moves to its place.
        if (kept++ != i) Sprites[kept - 1] = sprite;
    }
    Sprites.erase(Sprites.begin() + static_cast<std::ptrdiff_t>(kept), Sprites.end());
}

int FxObject::FrameOf(const FxEvent& event, float age) const {
    const int count = static_cast<int>(event.Frames.size());
    if (count < 2) return 0;
    const FxObjectEventSpriteParams& data = event.Params->SpriteData;
    int frame = static_cast<int>(age * data.AnimSpeed);
    if (data.RandomiseUVAnimationOffset)
        for (const auto& [own, first] : mRandomFrames)
            if (own == &event) frame += first;
    // Frame 10 of 8 becomes 2 in a loop; otherwise the animation stays on its last frame.
    if (data.AnimType == FxObjectEventSpriteParams::AnimLoopType::Loop) frame %= count;
    return std::clamp(frame, 0, count - 1);
}

FxSpriteLook FxObject::TriggeredLook(const FxEvent& event) {
    const FxObjectEventSpriteParams& data = event.Params->SpriteData;
    const std::vector<FxObjectKeyframeParams>& keyframes = data.Keyframes;
    const auto at = [&](int index) -> const FxObjectKeyframeParams& {
        return keyframes[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(keyframes.size()) - 1))];
    };
    if (mCurrentTrigger > at(event.MaxTriggerIndex).TriggerNumber) return LookOf(at(event.MaxTriggerIndex));
    if (mCurrentTrigger < at(event.MinTriggerIndex).TriggerNumber) return LookOf(at(event.MinTriggerIndex));
    // Despite its name this is a duration in seconds: with 0.5, the blend is half done after 0.25.
    const float part = data.TriggeredKeyframeSpeed > 0
        ? std::clamp((FxManager::Time - mTriggerStartTime) / data.TriggeredKeyframeSpeed, 0.0f, 1.0f)
        : 1;
    const FxSpriteLook look = Blend(at(mPreviousTrigger), at(mCurrentTrigger), part);
    // A pending trigger is taken over once the blend is complete, so a change in between doesn't
    // make the look jump.
    if (part >= 1) SetReadyForNewTriggerNumber();
    return look;
}

void FxObject::SetReadyForNewTriggerNumber() {
    mPreviousTrigger = std::exchange(mCurrentTrigger, PendingTriggerNumber);
    mTriggerStartTime = FxManager::Time;
}

void FxObject::DrawSprite(FxSprite& sprite, float age, const Vector2& ahead) {
    const FxEvent& event = *sprite.Event;
    const FxObjectEventSpriteParams& data = event.Params->SpriteData;
    const FxEvent::Layer& layer = event.Layers[Flags & UseViewport1 ? 1 : 0];
    FxSpriteAtlasInstance* batch = (sprite.IsOfCrowd ? layer.CrowdSprites : layer.Sprites).Get();
    if (!batch || !batch->IsWriting()) return;
    batch->Count(Pos);
    // With a `SizeInCrowd` of 0.2 and a crowd scale of 0.5 the size is 0.6. A `SizeInCrowd` of 1
    // keeps the sprite at full size.
    const float size = std::lerp(data.SizeInCrowd, 1.0f, CrowdScale());
    if (size < 0.1f) return;
    // `Draw` has already applied the multiplier to ages since birth, but not to the object's own
    // time.
    const float lookAge = Flags & SpriteUseObjectTime ? age * sprite.LifeTimeMultiplier : age;
    FxSpriteLook look = data.UseKeyframeTriggerNumbers ? TriggeredLook(event) : LookAt(data, lookAge);

    if (data.FadeCurve != CurveName::None)
        look.Tint.a = static_cast<uint8_t>(look.Tint.a * Gfx::Inst().ParametricCurves.Get(data.FadeCurve).Byte / 256);
    // Replaces the alpha of keyframe and fade curve, but `AlphaMultiplier` below still applies.
    if (sprite.ShouldOverrideAlpha) look.Tint.a = sprite.AlphaOverride;
    if (AlphaMultiplier != 1)
        look.Tint.a = static_cast<uint8_t>(std::clamp(static_cast<float>(look.Tint.a) * AlphaMultiplier, 0.0f, 255.0f));
    sprite.CurrentAlpha = look.Tint.a;
    if (!look.Tint.a) return;

    Vector2 turn = sprite.Turn;
    if (look.Angle != 0) {
        const float c = std::cos(look.Angle * RADIANS), s = std::sin(look.Angle * RADIANS);
        // Adds the keyframe's angle to the sprite's random turn by multiplying the two rotations.
        turn = {turn.x * c - turn.y * s, turn.x * s + turn.y * c};
    }
    const Vector2 aside(-ahead.y, ahead.x), half = look.Size * (sprite.Scale * Intensity * IntensityMultiplier * size);
    // For an unturned sprite, `across` is `aside` and `down` is the reverse of `ahead`, so the top
    // of the picture points ahead.
    const Vector2 across = (aside * turn.x + ahead * turn.y) * half.x,
                  down = (aside * turn.y - ahead * turn.x) * half.y;
    const Vector2 center = Pos + ahead * (sprite.Offset.x + look.Pos.x) + aside * (sprite.Offset.y + look.Pos.y);
    const float depth = PosZ + sprite.Offset.z + look.Pos.z;
    const FxEvent::Frame& frame = event.Frames[static_cast<size_t>(FrameOf(event, age))];
    // Comes after the last early return, so a sprite that isn't drawn takes up no quad. The four
    // corners are top left, top right, bottom left and bottom right.
    SpriteVertex* corner = batch->Add();
    corner[0] = {{center - across - down, depth}, {frame.Left, frame.Top}, look.Tint};
    corner[1] = {{center + across - down, depth}, {frame.Right, frame.Top}, look.Tint};
    corner[2] = {{center - across + down, depth}, {frame.Left, frame.Bottom}, look.Tint};
    corner[3] = {{center + across + down, depth}, {frame.Right, frame.Bottom}, look.Tint};
}

}  // namespace qd
