#pragma once
#include "Lib/Core/Math/Hermite2d.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Graphics/Fx/FxEngineParticleSystem.h"
#include "Lib/Engine/Graphics/Fx/FxGang.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/Fx/FxLighting.h"
#include "Lib/Engine/Graphics/Fx/FxTrail.h"

namespace qd {

class FxDescr;
class FxObject;
struct FxEvent;
struct FxObjectDescrParams;
struct FxSpriteLook;

// A picture that an effect shows for a limited time. It moves with the effect.
struct FxSprite {
    FxSprite(const FxEvent& event, float now);
    const FxEvent* Event;
    float BirthTime;               // in seconds of `FxManager::Time`
    float LifeTimeMultiplier = 1;  // above 1, the sprite ends sooner
    Vector3 Offset{0};             // relative to the effect: forwards, sideways, and in depth
    float Scale = 1;
    // True while there are many similar sprites. Where these overlap, only the brightest one is seen, as the sum of
    // their colours would be white.
    bool IsOfCrowd = false;
    Vector2 Turn{1, 0};        // cosine and sine of the sprite's rotation
    uint8_t CurrentAlpha = 0;  // the last opacity, from which the sprite fades out when the effect ends early
    uint8_t AlphaOverride = 0;
    bool ShouldOverrideAlpha = false;
};

// A running effect. It can fly to a target, follow a path, or move with its parent, and starts events at certain times,
// such as flashes. `FxManager` uses these objects again for other effects, so keep an `FxHandle` instead of a pointer.
// Main thread.
class FxObject : public ZelObject {
public:
    // An event can end all effects, which removes the last `Ref` to this object while its functions are running. So the
    // object is only deleted at the end of the frame.
    static constexpr bool ENDS_WITH_FRAME = true;
    enum Flag {
        None = 0,
        Dead = 1,
        LensFlare = 2,
        // These choose the effect that is started at the end: after a hit, after a miss, or after hitting an obstacle.
        DeathTypeHit = 4,
        DeathTypeDistance = 8,
        DeathTypeObstacle = 4096,
        DeathTypeCustom = DeathTypeHit | DeathTypeDistance | DeathTypeObstacle,
        UseViewport1 = 16,
        TargetShielded = 32,
        TargetShip = 64,
        SpriteUseObjectTime = 128,  // the animation of its sprites follows `SequencerTime`
        ShowWhenParentDead = 512,
        TrackParentPosition = 1024,
        UserSequencerTime = 2048,  // the owner changes `SequencerTime` and ends the effect
        // The size of this effect, and of the one that it starts at its end, isn't reduced when there are many effects.
        Matters = 8192,
    };

    // ---- Fields that the owner may change in each frame ----
    int Flags = 0;
    Vector2 Pos{0};  // y points down
    float PosZ = 0;  // the depth
    Vector2 Dir{0};  // the speed, in units per second; not used on a path
    float LightDepth = 0;
    float Intensity = 1;            // multiplies size and brightness
    float IntensityMultiplier = 1;  // multiplies the size of the sprites
    float AlphaMultiplier = 1;
    // Makes the sprites smaller, also those of the effect that is started at the end. Set this below 1 if there are
    // similar effects at the same position.
    float OwnCrowdScale = 1;
    float TimeToLive = 0, TotalLiveTime = 0;  // in seconds
    float SequencerTime = 0;                  // events begin when this reaches their `Time`
    bool InViewFrustum = true;                // false if the sprites are outside of the view and needn't be drawn
    int PendingTriggerNumber = 0;  // sprites with `UseKeyframeTriggerNumbers` show the keyframe with this number
    std::vector<FxSprite> Sprites;
    Ref<FxGang> Gang;

    void SetVisible(bool value) { mIsVisible = value; }
    bool IsVisible() const { return mIsVisible && mIsParentVisible; }
    void SetPosition(const Vector2& position) { Pos = position; }
    void SetTarget(const Vector2& target);  // the effect reaches this position at the end of its life
    void SetLiveTime(float seconds) { TimeToLive = TotalLiveTime = seconds; }
    void SetParent(const FxObject& parent) { mParent = FxHandle(const_cast<FxObject&>(parent)); }
    void RestartTrail() { mTrail.Restart(*this); }  // call this after moving the effect to a distant position
    bool IsSpritesCreated() const;
    // Creates a path to the target, bent as the effect's parameters say. A straight flight needs no path.
    void InitPath(const Vector2& target);
    void DropPath() { mPath.Points.clear(); }
    bool HasPath() const { return !mPath.Points.empty(); }
    Vector2 Ahead() const;     // the direction in which the effect flies; up if it hardly moves
    float CrowdScale() const;  // the size of the sprites, where 1 is normal; lower if there are many effects

    // ---- Only for projectiles ----
    // The intensity of the effect that follows a hit, per unit of `ModAoESize`.
    static constexpr float INTENSITY_BY_AOE = 0.05f;
    std::string ProjectileWeaponImpactFx;   // the effect that is shown after hitting an obstacle
    Vector2 ObstacleCollisionDirection{0};  // points away from the obstacle, in screen coordinates; may be zero
    float ModAoESize = 0;
    Ref<SoundInitParams> HitSound, RicochetSound, FlyingSound;
    void PlayFlyingSound();

    const FxObjectDescrParams* Params() const;           // null after the effect has ended
    uint32_t InternalId() const { return mInternalId; }  // 0 after the effect has ended

    // ---- Called by the `FxManager` ----
    void Reset(Ref<FxDescr> descr, uint32_t internalId);
    void Update(float dt);
    // Starts events whose time has come. Creates the sprites that stay behind on the path from `from`.
    void UpdateEvents(float dt, const Vector2& from);
    void Draw(float now);  // also removes the sprites that have ended
    void Dispose();
    // 0 for an effect that code has created, 1 for an effect that such an effect has created, and so on
    int Depth = 0;

private:
    struct Light;
    void FollowParent();
    void Start(FxEvent& event);
    void AddSprite(const FxEvent& event);
    void AddChildren(const FxObjectEventParams& event);
    void EmitWorldEvents(float dt, const Vector2& from);
    void UpdateLensFlare();
    void EndWithSuccessor();
    void AddImpactOfObstacle(int flags);
    FxObject* Follow(std::string_view effect, int flags) const;
    void StopFlyingSound();
    void DrawSprite(FxSprite& sprite, float age, const Vector2& ahead);
    int FrameOf(const FxEvent& event, float age) const;
    FxSpriteLook TriggeredLook(const FxEvent& event);
    void SetReadyForNewTriggerNumber();

    Ref<FxDescr> mDescr;
    uint32_t mInternalId = 0;
    FxHandle mParent;
    bool mIsVisible = true, mIsParentVisible = true;
    size_t mNextEvent = 0;
    float mEmissionRate = 0;  // the part of the next sprite that is already due, from 0 to 1
    Hermite2d mPath;
    FxTrail mTrail;
    std::vector<FxEngineParticleSystem> mParticles;
    std::vector<std::pair<const FxEvent*, int>> mRandomFrames;
    Ref<Light> mLight;
    int mPreviousTrigger = 0, mCurrentTrigger = 0;
    float mTriggerStartTime = 0;
};

}  // namespace qd
