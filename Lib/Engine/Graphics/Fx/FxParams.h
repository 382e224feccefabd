#pragma once
#include "Lib/Core/Components/ParamsBase.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Graphics/Fx/FxLightParams.h"
#include "Lib/Engine/Graphics/GfxParametricCurves.h"
#include "Platform/Math/Vector.h"

namespace qd {

class Context;

// How a sprite looks at a certain time. Between two keyframes, the values change gradually.
struct FxObjectKeyframeParams {
    DESCRIBED_RECORD(FxObjectKeyframeParams)
    FIELD(float, Time) = 0;  // in seconds; must be in ascending order
    FIELD(int, TriggerNumber) = 0;
    FIELD(Vector2, Size);     // half of the width and height
    FIELD(float, Angle) = 0;  // in degrees
    FIELD(Color32, Color) = { 255, 255, 255 };
    FIELD(Vector3, Pos);  // relative to the effect: forwards, sideways, and in depth
    DESCRIBED_END
};

// A sprite of an effect. Usually it moves with the effect. Sprites in `WorldEvents` are created repeatedly while the
// effect flies, and stay where they are.
struct FxObjectEventSpriteParams {
    DESCRIBED_RECORD(FxObjectEventSpriteParams)
    enum class KeyframeWrapType { Once, Loop, PingPong };
    // `Once`: the sprite ends with the animation; `OnceStay`: it keeps showing the last frame
    enum class AnimLoopType { Once = 1, OnceStay = 2, Loop = 4 };
    FIELD(Vector2, OffsetRange);  // the largest random offset on each axis, to either side
    FIELD(float, OffsetZ) = 0;
    // The sprite's size is multiplied by a random number between `ScaleRangeStart` and `ScaleRange`.
    FIELD(float, ScaleRangeStart) = 1;
    FIELD(float, ScaleRange) = 1;
    FIELD(float, RotationRange) = 0;  // a random rotation in both directions, in degrees
    FIELD(int, GridX) = 1;            // the picture is a grid of frames, with `GridX` columns and `GridY` rows
    FIELD(int, GridY) = 1;
    FIELD(float, AnimSpeed) = 1;      // frames per second
    FIELD(float, LifeTime) = 1;       // in seconds
    FIELD(float, LifeTimeRange) = 0;  // a random time up to this is added
    FIELD(bool, Mirrored) = false;    // after the last frame, the animation runs backwards with mirrored frames
    // begins with a random frame, the same for all sprites of the effect
    FIELD(bool, RandomiseUVAnimationOffset) = false;
    // chooses keyframes by the effect's `PendingTriggerNumber`, not by time
    FIELD(bool, UseKeyframeTriggerNumbers) = false;
    FIELD(float, TriggeredKeyframeSpeed) = 0;  // seconds between two keyframes
    FIELD(std::vector<FxObjectKeyframeParams>, Keyframes);
    FIELD(KeyframeWrapType, KeyframeWrap) = KeyframeWrapType::Once;
    // the viewport; its name also decides how colours are combined, see `AlphaBlendFromName`
    FIELD(std::string, ViewportName);
    FIELD(std::string, ViewportName1);  // the viewport for effects on ships; if empty, `ViewportName` is used
    FIELD(AnimLoopType, AnimType) = AnimLoopType::Once;
    FIELD(CurveName, FadeCurve) = CurveName::None;
    FIELD(float, SizeInCrowd) = 1;  // the factor for the sprite's size if there are very many effects
    DESCRIBED_END
};

struct FxObjectEventFxObjectParams {
    DESCRIBED_RECORD(FxObjectEventFxObjectParams)
    enum class TargetType { None, TargetParent, TargetRandom, TargetFollow = 4 };
    FIELD(std::string, FxObjectName);
    FIELD(float, LifeTime) = 1;  // in seconds
    FIELD(float, LifeTimeRange) = 0;
    FIELD(int, Count) = 1;
    FIELD(float, TargetRadius) = 1;  // the effects have different targets, up to this distance apart
    FIELD(float, SourceRadius) = 0;  // the effects begin at different positions, up to this distance apart
    // Where the new effects fly: to the parent's target, in a random direction, or with the parent.
    FIELD(TargetType, Target) = TargetType::TargetFollow;
    DESCRIBED_END
};

struct FxObjectEventTrailParams {
    DESCRIBED_RECORD(FxObjectEventTrailParams)
    FIELD(std::string, ViewportName);
    FIELD(std::string, ViewportName1);     // the viewport for effects on ships; if empty, `ViewportName` is used
    FIELD(float, Width) = 1;               // half of the trail's width
    FIELD(float, FadeInTimeSpeed) = 1000;  // how fast the trail becomes visible, per second
    DESCRIBED_END
};

struct FxObjectEventCameraShakeParams {
    DESCRIBED_RECORD(FxObjectEventCameraShakeParams)
    FIELD(float, Intensity) = 0;
    FIELD(float, Decay) = 0;
    DESCRIBED_END
};

// Jumps to a random time of the effect, between `NewTimeStart` and `NewTimeEnd`.
struct FxObjectEventTimeAdjustParams {
    DESCRIBED_RECORD(FxObjectEventTimeAdjustParams)
    FIELD(float, NewTimeStart) = 0;
    FIELD(float, NewTimeEnd) = 0;
    DESCRIBED_END
};

struct FxEngineParticleSystemParams {
    DESCRIBED_RECORD(FxEngineParticleSystemParams)
    FIELD(std::string, ViewportName);
    DESCRIBED_END
};

// ---- Flocks ----

struct GangCore {
    DESCRIBED_RECORD(GangCore)
    FIELD(int, Count) = 0;
    FIELD(int, ExtraCountHigh) = 0;  // how many more there are on fast devices
    FIELD(int, SpawnRadius) = 0;
    FIELD(std::string, FxObjectName);
    FIELD(std::string, MeshName);
    FIELD(std::string, MeshSkin);
    FIELD(float, MeshScale) = 0;
    FIELD(float, MeshScaleRange) = 0;
    DESCRIBED_END
};
struct GangProjectile {
    DESCRIBED_RECORD(GangProjectile)
    FIELD(std::string, FxProjectileName);
    FIELD(float, FxProjectileFrequency) = 1;  // shots per second
    FIELD(float, FxProjectileSpeed) = 10;
    FIELD(float, TargetRadius) = 1;
    FIELD(std::string, FxDeath);
    DESCRIBED_END
};
struct FxObjectEventSwarmParams {
    DESCRIBED_RECORD(FxObjectEventSwarmParams)
    FIELD(GangCore, Core);
    FIELD(GangProjectile, Projectile);
    FIELD(float, SimulationSpeed) = 100;
    FIELD(float, SimulationReactionSpeed) = 10;
    FIELD(float, FollowRotationSpeed) = 1;
    FIELD(float, ParentOffsetRadius) = 1;
    DESCRIBED_END
};
// How the members of a flock fly during one action.
struct FxObjectEventBoidActionParams {
    DESCRIBED_RECORD(FxObjectEventBoidActionParams)
    FIELD(float, FxIntensity) = 0;
    FIELD(float, MaxVelocity) = 0;
    FIELD(float, FollowFactor) = 0;
    FIELD(float, SeparationFactor) = 0;
    FIELD(float, SeparationRadius) = 0;
    FIELD(float, AlignmentFactor) = 0;
    FIELD(float, AlignmentRadius) = 0;
    FIELD(float, OrbitFormationFactor) = 0;
    FIELD(float, OrbitRadius) = 0;
    FIELD(float, OrbitSpread) = 0;
    FIELD(float, OrbitRadiusVelocity) = 0;
    FIELD(float, OrbitRadiusMin) = 0;
    DESCRIBED_END

    void Activate() { ActiveTime = 0; }
    void Update(float dt);
    void Lerp(const FxObjectEventBoidActionParams& a, const FxObjectEventBoidActionParams& b, float part);

    float SeparationRadiusSquared = 0, AlignmentRadiusSquared = 0;
    float OrbitFormationLerpFactor = 0;
    float OrbitRadiusAnimated = 0;
    float ActiveTime = 0;  // in seconds
};
struct FxObjectEventBoidParams {
    DESCRIBED_RECORD(FxObjectEventBoidParams)
    FIELD(GangCore, Core);
    FIELD(GangProjectile, Projectile);
    FIELD(FxObjectEventBoidActionParams, Move);
    FIELD(FxObjectEventBoidActionParams, Attack);
    FIELD(FxObjectEventBoidActionParams, Idle);
    DESCRIBED_END
};

// ---- An effect ----

// Something that happens at a certain time of an effect. `Type` decides which of the data fields below is used.
struct FxObjectEventParams {
    DESCRIBED_RECORD(FxObjectEventParams)
    enum class EventType {
        None,
        Sprite,
        FxObject,
        CameraShake,
        TimeAdjust,
        Trail,
        Swarm,
        EngineParticleSystem,
        Boid,
        Light
    };
    FIELD(std::string, Url);  // the picture of a sprite or trail, or the template file of particles
    FIELD(EventType, Type) = EventType::None;
    // the event is skipped if the graphics quality is lower
    FIELD(GfxQuality::Level, Quality) = GfxQuality::Level::Low;
    FIELD(Vector2, Offset);
    FIELD(float, Time) = 0;  // in seconds
    FIELD(FxObjectEventFxObjectParams, FxObjectData);
    FIELD(FxObjectEventSpriteParams, SpriteData);
    FIELD(FxObjectEventTrailParams, TrailData);
    FIELD(FxObjectEventCameraShakeParams, CameraShakeData);
    FIELD(FxObjectEventSwarmParams, SwarmData);
    FIELD(FxObjectEventBoidParams, BoidData);
    FIELD(FxObjectEventTimeAdjustParams, TimeAdjustData);
    FIELD(FxEngineParticleSystemParams, EngineParticleSystemData);
    FIELD(FxLightParams, LightData);
    DESCRIBED_END
};

struct FxObjectDescrParams {
    DESCRIBED_RECORD(FxObjectDescrParams)
    FIELD(std::string, Name);      // the name of its template file
    FIELD(float, EventsTime) = 0;  // the duration of the effect in seconds
    FIELD(std::vector<FxObjectEventParams>, Events);
    FIELD(std::vector<FxObjectEventParams>, WorldEvents);  // sprites that the effect leaves behind while it flies
    FIELD(std::string, Hit);  // the effects that are started after a hit (`Hit`) and after a miss (`Miss`)
    FIELD(std::string, Miss);
    FIELD(float, EmissionRate) = 1;  // how many `WorldEvents` are created per second
    FIELD(float, Curvature) = 0;     // how much the path to the target is bent; up to 0.01 it is straight
    FIELD(bool, UseRandomVariation) = true;
    FIELD(int, Flags) = 0;  // values of `FxObject::Flag`
    FIELD(bool, ShowWhenParentDead) = false;
    FIELD(bool, LensFlare) = false;
    FIELD(bool, Matters) = false;  // the effect isn't drawn smaller when there are many effects
    DESCRIBED_END
    void Init();  // computes the flags and sorts the events; may be called several times
};

class FxParams : public ParamsBase {
    DESCRIBED(FxParams, ParamsBase)
public:
    FIELD(FxObjectDescrParams, Params);
    DESCRIBED_END
    void OnInit() override;
};

class FxListParams : public ParamsBase {
    DESCRIBED(FxListParams, ParamsBase)
public:
    FIELD(std::vector<std::string>, FxObjectsParams);
    DESCRIBED_END
};

// ---- Effects for states and impacts ----

// The small picture above a ship or building while a modifier helps or harms it.
struct FxPlacementStatusParam {
    DESCRIBED_RECORD(FxPlacementStatusParam)
    FIELD(std::string, ActionState);  // the name of the modifier
    FIELD(std::string, Fx);
    FIELD(Vector3, Offset);
    FIELD(Vector2, Dimension);
    FIELD(bool, PlayIntro) = true;
    // the animation shows the strength of the modifier; if false, it just runs
    FIELD(bool, IsUserSequencerTime) = true;
    FIELD(bool, Is3D) = false;
    DESCRIBED_END
};

// The effects for shots that hit an obstacle, by type of damage or type of obstacle.
class ObstacleImpactParams : public ParamsBase {
    DESCRIBED(ObstacleImpactParams, ParamsBase)
public:
    enum class DamageType { spec, grav, pyro, alien, voiddmg, plasma, blight };
    enum class ImpactTarget { barrier };
    struct FxPlacementDamgeTypeParam {
        DESCRIBED_RECORD(FxPlacementDamgeTypeParam)
        FIELD(ObstacleImpactParams::DamageType, DamageType) = ObstacleImpactParams::DamageType::spec;
        FIELD(std::string, Fx);
        DESCRIBED_END
    };
    struct FxPlacementImpactParam {
        DESCRIBED_RECORD(FxPlacementImpactParam)
        FIELD(ObstacleImpactParams::ImpactTarget, ImpactTarget) = ObstacleImpactParams::ImpactTarget::barrier;
        FIELD(std::string, Fx);
        DESCRIBED_END
    };
    FIELD(std::vector<FxPlacementDamgeTypeParam>, DamageTypeImpactEffects);
    FIELD(std::vector<FxPlacementImpactParam>, ObstacleImpactEffects);
    DESCRIBED_END
    // Return the name of an effect. If there is none, an error is logged, and the result is empty.
    std::string_view GetImpactFXFromDamageTypeName(std::string_view name) const;
    std::string_view GetImpactFXFromItemContext(const Context& item) const;
    std::string_view GetImpactFXFromObstacleType(std::string_view name) const;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ObstacleImpactParams>();
};

}  // namespace qd
