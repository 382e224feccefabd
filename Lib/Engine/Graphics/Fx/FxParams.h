// Records of effects, which describe what an effect does during its life. Start with `FxObjectDescrParams`.
#pragma once
#include "Lib/Core/Components/ParamsBase.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Graphics/Fx/FxLightParams.h"
#include "Lib/Engine/Graphics/GfxParametricCurves.h"
#include "Platform/Math/Vector.h"

namespace qd {

class Context;

// The look of a sprite at one time. Between two keyframes, the values are blended.
struct FxObjectKeyframeParams {
    DESCRIBED_RECORD(FxObjectKeyframeParams)
    FIELD(float, Time) = 0;  // seconds; ascending
    FIELD(int, TriggerNumber) = 0;
    FIELD(Vector2, Size);     // half of the width and height
    FIELD(float, Angle) = 0;  // degrees
    FIELD(Color32, Color) = { 255, 255, 255 };
    FIELD(Vector3, Pos);  // forwards, sideways and in depth, relative to the effect
    DESCRIBED_END
};

// A sprite that the effect shows or, in `WorldEvents`, leaves behind repeatedly.
struct FxObjectEventSpriteParams {
    DESCRIBED_RECORD(FxObjectEventSpriteParams)
    enum class KeyframeWrapType { Once, Loop, PingPong };
    enum class AnimLoopType { Once = 1, OnceStay = 2, Loop = 4 };  // Once: the sprite ends with its last frame
    FIELD(Vector2, OffsetRange);                                   // random, to both sides
    FIELD(float, OffsetZ) = 0;
    FIELD(float, ScaleRangeStart) = 1;  // the scale is a random number between these two
    FIELD(float, ScaleRange) = 1;
    FIELD(float, RotationRange) = 0;  // degrees to both sides
    FIELD(int, GridX) = 1;            // the picture is a grid of frames
    FIELD(int, GridY) = 1;
    FIELD(float, AnimSpeed) = 1;                      // frames per second
    FIELD(float, LifeTime) = 1;                       // seconds
    FIELD(float, LifeTimeRange) = 0;                  // a random time of up to this length is added
    FIELD(bool, Mirrored) = false;                    // runs back through the mirrored frames
    FIELD(bool, RandomiseUVAnimationOffset) = false;  // all sprites of one effect begin with the same random frame
    FIELD(bool, UseKeyframeTriggerNumbers) = false;   // keyframes follow the effect's trigger number, not the time
    FIELD(float, TriggeredKeyframeSpeed) = 0;         // seconds from one keyframe to the next
    FIELD(std::vector<FxObjectKeyframeParams>, Keyframes);
    FIELD(KeyframeWrapType, KeyframeWrap) = KeyframeWrapType::Once;
    FIELD(std::string, ViewportName);   // the name also decides how the sprite blends: "…add…", "…max…"
    FIELD(std::string, ViewportName1);  // the viewport for effects on ships; empty: `ViewportName`
    FIELD(AnimLoopType, AnimType) = AnimLoopType::Once;
    FIELD(CurveName, FadeCurve) = CurveName::None;
    FIELD(float, SizeInCrowd) = 1;  // the part of the sprite's size that remains in the densest crowd
    DESCRIBED_END
};

// Other effects that an effect makes.
struct FxObjectEventFxObjectParams {
    DESCRIBED_RECORD(FxObjectEventFxObjectParams)
    enum class TargetType { None, TargetParent, TargetRandom, TargetFollow = 4 };
    FIELD(std::string, FxObjectName);
    FIELD(float, LifeTime) = 1;  // seconds
    FIELD(float, LifeTimeRange) = 0;
    FIELD(int, Count) = 1;
    FIELD(float, TargetRadius) = 1;  // how far apart their targets are
    FIELD(float, SourceRadius) = 0;  // how far apart they begin
    // Whether the new effect flies to the target of its parent, in any direction, or together with the parent.
    FIELD(TargetType, Target) = TargetType::TargetFollow;
    DESCRIBED_END
};

struct FxObjectEventTrailParams {
    DESCRIBED_RECORD(FxObjectEventTrailParams)
    FIELD(std::string, ViewportName);
    FIELD(std::string, ViewportName1);     // the viewport for effects on ships; empty: `ViewportName`
    FIELD(float, Width) = 1;               // half of the trail's width
    FIELD(float, FadeInTimeSpeed) = 1000;  // how fast its intensity rises, per second
    DESCRIBED_END
};

struct FxObjectEventCameraShakeParams {
    DESCRIBED_RECORD(FxObjectEventCameraShakeParams)
    FIELD(float, Intensity) = 0;
    FIELD(float, Decay) = 0;
    DESCRIBED_END
};

// Moves the effect to another time of its life, at random between these two.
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
    FIELD(int, ExtraCountHigh) = 0;  // additional members on fast devices
    FIELD(int, SpawnRadius) = 0;
    FIELD(std::string, FxObjectName);  // each member's effect
    FIELD(std::string, MeshName);      // the model of each member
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
// How a flock flies while it does one thing. `Lerp` blends two of these records.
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
    float ActiveTime = 0;  // seconds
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

// Something that an effect does at a certain time. Of the data fields below, only the one for its type is used.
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
    FIELD(std::string, Url);  // the picture of a sprite or trail, the template of particles
    FIELD(EventType, Type) = EventType::None;
    FIELD(GfxQuality::Level, Quality) = GfxQuality::Level::Low;  // at lower qualities, the event is left out
    FIELD(Vector2, Offset);
    FIELD(float, Time) = 0;  // seconds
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
    FIELD(std::string, Name);      // the name of its template
    FIELD(float, EventsTime) = 0;  // how long the effect lives, in seconds
    FIELD(std::vector<FxObjectEventParams>, Events);
    FIELD(std::vector<FxObjectEventParams>, WorldEvents);  // sprites that the effect leaves behind on its way
    FIELD(std::string, Hit);                               // the effects that follow after a hit and after a miss
    FIELD(std::string, Miss);
    FIELD(float, EmissionRate) = 1;  // how many `WorldEvents` there are per second
    FIELD(float, Curvature) = 0;     // how much its way to the target is bent; up to 0.01 it is straight
    FIELD(bool, UseRandomVariation) = true;
    FIELD(int, Flags) = 0;  // the flags of `FxObject`
    FIELD(bool, ShowWhenParentDead) = false;
    FIELD(bool, LensFlare) = false;
    FIELD(bool, Matters) = false;  // the effect keeps its size in a crowd
    DESCRIBED_END
    void Init();  // derives the flags and sorts the events; may run again
};

// The record in an effect's template.
class FxParams : public ParamsBase {
    DESCRIBED(FxParams, ParamsBase)
public:
    FIELD(FxObjectDescrParams, Params);
    DESCRIBED_END
    void OnInit() override;
};

// Names of effects.
class FxListParams : public ParamsBase {
    DESCRIBED(FxListParams, ParamsBase)
public:
    FIELD(std::vector<std::string>, FxObjectsParams);
    DESCRIBED_END
};

// ---- Effects for states and impacts ----

// The icon of a module's or ship's state.
struct FxPlacementStatusParam {
    DESCRIBED_RECORD(FxPlacementStatusParam)
    FIELD(std::string, ActionState);  // the modifier's name
    FIELD(std::string, Fx);
    FIELD(Vector3, Offset);
    FIELD(Vector2, Dimension);
    FIELD(bool, PlayIntro) = true;
    FIELD(bool, IsUserSequencerTime) = true;  // the time of the effect depends on the modifier's strength
    FIELD(bool, Is3D) = false;
    DESCRIBED_END
};

// The effects that show a projectile's impact, by the kind of damage and the kind of obstacle.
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
    // The name of an effect. Empty when there is none, which is reported.
    std::string_view GetImpactFXFromDamageTypeName(std::string_view name) const;
    std::string_view GetImpactFXFromItemContext(const Context& item) const;
    std::string_view GetImpactFXFromObstacleType(std::string_view name) const;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ObstacleImpactParams>();
};

}  // namespace qd
