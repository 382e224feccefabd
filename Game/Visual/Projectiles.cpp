#include "Game/Visual/Projectiles.h"
#include "Game/Visual/GameFactory.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "QDProto/BattleState.h"

namespace qd {

static constexpr float PAST_TARGET_SECONDS = 0.001f;  // a shot that has flown past its target ends after this time

// Converts a position of the server to the display. Higher points are farther up the screen.
static Vector2 PlaceOf(float x, float y, float z) {
    const IsoCartXForms& iso = *FxManager::Inst().Iso();
    return iso.serverToIsoCoords({x, y}) - Vector2(0, z * iso.ViewAngleSin());
}

// Returns the place where a shot hits a ship. The server always aims at the ship's middle, so this function spreads the
// hits over the hull.
Vector2 Projectiles::ImpactPoint(const Vector2& ship, uint32_t shot) const {
    constexpr float GOLDEN_ANGLE = 2.39996f, GOLDEN_RATIO = 0.618034f, FARTHEST = 0.55f;
    const Seen seen = ShipAt ? ShipAt(ship) : Seen();
    const auto number = static_cast<float>(shot % 1000);
    const Vector2 way(std::cos(number * GOLDEN_ANGLE), std::sin(number * GOLDEN_ANGLE) * MathUtils::SQRT1_2);
    return ship + seen.Aside + way * (seen.Radius * FARTHEST * std::sqrt(std::fmod(number * GOLDEN_RATIO, 1.f)));
}

Vector2 Projectiles::TargetOf(const comms::ProjectileState& state, bool isShip) const {
    const Vector2 place = PlaceOf(state.targetX, state.targetY, state.targetZ);
    return isShip ? ImpactPoint(place, state.id) : place;
}

// A factor for the light of a new hit on this ship. It is lower after many hits, as their lights would add up to white.
float Projectiles::CrowdScaleOn(uint32_t ship) {
    constexpr double FADING = 0.35;  // seconds
    Hits& hits = mHits[ship];
    const double now = TimeManager::GetGameTimeSeconds();
    hits.Count = hits.Count * static_cast<float>(std::exp(std::min(hits.Time - now, 0.) / FADING)) + 1;
    hits.Time = now;
    return 1 / hits.Count;
}

void Projectiles::processProjectileState(const comms::ProjectileState& state, ShooterSide side) {
    if (!FxManager::Inst().Iso() || !state.id.Specified()) return;
    DebugUtils::Assert(state.id != 0, "A projectile has no id");
    if (state.id == 0) return;
    const auto known = mShots.find(state.id);
    FxObject* shot = known == mShots.end() ? nullptr : known->second.Get();
    if (shot) ProcessState(*shot, state);
    else if (state.projectiletype.Specified()) CreateFxObject(state, side);
}

FxHandle Projectiles::Find(uint32_t id) const {
    const auto found = mShots.find(id);
    return found == mShots.end() ? FxHandle() : found->second;
}

// ---- New shots ----

void Projectiles::CreateFxObject(const comms::ProjectileState& state, ShooterSide side) {
    const Context* type = Context::Root().Exists("objects." + std::string(*state.projectiletype));
    if (!type) return;
    std::string effect = ShotVisualOf(*type, side);
    if (effect.empty()) return;
    if (state.chain.Specified()) {  // a shot that jumps to another target looks different after each jump
        const std::vector<std::string_view> chain = Split(effect, ',');
        effect = std::string(Trimmed(chain[std::min<size_t>(state.chain, chain.size() - 1)]));
    }
    const FxHandle made = FxManager::Inst().CreateFxObject(effect, {});
    FxObject* shot = made.Get();
    if (!shot) return;

    const float z = std::lerp(float(state.startZ), float(state.targetZ), float(state.progress));
    const Vector2 target = TargetOf(state, state.targetIsShip);
    const Vector2 from = PlaceOf(state.startX, state.startY, 0), to = PlaceOf(state.targetX, state.targetY, 0);
    const Vector2 aside = ShipAt ? ShipAt(from).Aside : Vector2();
    const Vector2 onWay = mix(from + aside, to, float(state.progress))
        - Vector2(0, z * FxManager::Inst().Iso()->ViewAngleSin());
    const float time = std::max<float>(state.timeToTarget, 0);
    shot->SetLiveTime(time);
    shot->SetPosition(time > 0 ? onWay : target);
    shot->SetTarget(target);
    shot->InitPath(target);
    shot->LightDepth = -500;
    shot->ModAoESize = state.modaoesize;
    shot->Flags |= FxObject::DeathTypeDistance;
    if (state.targetIsShip) shot->Flags |= FxObject::TargetShip;
    ChooseEnd(*shot, state);
    if (state.parentProjectileId.Specified()) {
        if (const FxObject* parent = Find(state.parentProjectileId).Get()) shot->SetParent(*parent);
        if (shot->Flags & FxObject::ShowWhenParentDead) shot->Intensity = 0;
    } else if (state.aoeEffect) {
        shot->Intensity = state.modaoesize * FxObject::INTENSITY_BY_AOE;
    }
    if (state.fieldRadius > 0) AddField(made, state.fieldRadius, side);

    mType = type->GetValueOrElse("type", "");
    mCategory = type->GetValueOrElse("soundLookup", "");
    AttachSounds(*shot);
    if (state.state.Specified()) shot->PlayFlyingSound();

    if (mShots.size() >= mCountToClean) {
        std::erase_if(mShots, [](const auto& entry) { return !entry.second; });
        mCountToClean = mShots.size() * 2 + 64;
    }
    mShots.insert_or_assign(uint32_t(state.id), made);
}

// Adds a ring around a shot that helps or harms all ships near it. The ring shows how far this effect reaches.
void Projectiles::AddField(const FxHandle& shot, float radius, ShooterSide side) {
    constexpr int QUADS = 128;
    const IsoCartXForms& iso = *FxManager::Inst().Iso();
    const Ref<GfxShape> ring = GameFactory::Inst().CreateShape(
        side == ShooterSide::ENEMY ? "ProjectileCarrierRangeEnemy" : "ProjectileCarrierRangeFriend", "shipsbot");
    if (!ring) return;
    ring->SetNumQuads(QUADS);
    mFields.push_back({shot, ring, {iso.serverToIsoLength({1, 0}, radius), iso.serverToIsoLength({0, 1}, radius)}});
}

void Projectiles::Update() {
    std::erase_if(mFields, [](Field& field) { return !field.Shot && (SafeDispose(field.Ring), true); });
    for (const Field& field : mFields) {
        const float width = field.Ring->Width();
        const Vector2 place = field.Shot.Get()->Pos, inside = max(field.Radius - width, Vector2(0));
        field.Ring->SetArcPosition(place.x, place.y);
        field.Ring->SetArcRadiuses(inside.x, inside.y, field.Radius.x, field.Radius.y);
    }
}

void Projectiles::Dispose() {
    for (Field& field : mFields) SafeDispose(field.Ring);
    mFields.clear();
    Disposable::Dispose();
}

// Gives a shot its own sounds, so that the end of one shot doesn't silence the flight of others.
void Projectiles::AttachSounds(FxObject& shot) {
    AudioEngine& audio = AudioEngine::Inst();
    shot.HitSound = audio.GetSoundFromBankName("weaponhit", this);
    if (audio.BankDescrExist("weaponfly") && audio.EventDescrExist("weap_fly_" + mCategory))
        shot.FlyingSound = audio.GetSoundFromBankName("weaponfly", this);
}

bool Projectiles::HasAudioProperty(std::string_view key, std::string_view value) const {
    return (key == "type" && value == mType) || (key == "category" && value == mCategory);
}

// ---- Updates from the server ----

void Projectiles::ProcessState(FxObject& shot, const comms::ProjectileState& state) {
    const Vector2 target = TargetOf(state, shot.Flags & FxObject::TargetShip);
    const bool isPast = dot(shot.Dir, target - shot.Pos) <= 0;
    if (isPast && !state.newDirection) {
        shot.DropPath();
        shot.TimeToLive = PAST_TARGET_SECONDS;
    } else {
        shot.SetLiveTime(std::max<float>(state.timeToTarget, 0));
        if (shot.HasPath()) {
            if (shot.TimeToLive > 1) shot.Dir *= 10.0f;
            shot.InitPath(target);
        } else {
            shot.SetTarget(target);
        }
    }
    if (state.shipVsShip) shot.Flags |= FxObject::UseViewport1;
    if (state.targetShielded) shot.Flags |= FxObject::TargetShielded;
    ChooseEnd(shot, state);
    if (state.hitId.Specified()) {
        if (IsWatched(state.hitId)) shot.Flags |= FxObject::Matters;
        shot.OwnCrowdScale = CrowdScaleOn(state.hitId);
        OnHit.Raise(state.hitId, target);
    }
    if (state.ricochet && !shot.RicochetSound)
        shot.RicochetSound = AudioEngine::Inst().GetSoundFromBankName("ricochet");
}

void Projectiles::ChooseEnd(FxObject& shot, const comms::ProjectileState& state) {
    using State = comms::ProjectileState::ExplosionState;
    const FxObjectDescrParams& params = *shot.Params();
    const auto endBy = [&](FxObject::Flag death) { shot.Flags = (shot.Flags & ~FxObject::DeathTypeCustom) | death; };
    if (state.state == State::HIT && !params.Hit.empty()) endBy(FxObject::DeathTypeHit);
    if (state.state == State::MAX_DIST && !params.Miss.empty()) endBy(FxObject::DeathTypeDistance);
    if (state.state != State::HIT_OBSTACLE || !state.projectiletype.Specified()) return;
    endBy(FxObject::DeathTypeObstacle);
    const Context* type = Context::Root().Exists("objects." + std::string(*state.projectiletype));
    const ObstacleImpactParams* impacts = FxManager::Inst().ObsImpactParams();
    shot.ProjectileWeaponImpactFx = type && impacts ? impacts->GetImpactFXFromItemContext(*type) : std::string_view();
    if (state.collisionNormalX.Specified() && state.collisionNormalY.Specified())
        shot.ObstacleCollisionDirection = Normalized(
            FxManager::Inst().Iso()->serverToIsoCoords({float(state.collisionNormalX), float(state.collisionNormalY)}));
}

}  // namespace qd
