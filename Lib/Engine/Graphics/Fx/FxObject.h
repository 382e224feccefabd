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

// A picture that an effect shows for a while. It belongs to its effect and moves with it.
struct FxSprite {
    FxSprite(const FxEvent& event, float now);
    const FxEvent* Event;
    float BirthTime;               // in seconds of `FxManager::Time`
    float LifeTimeMultiplier = 1;  // how fast the sprite ages
    Vector3 Offset{0};             // forwards, sideways and in depth, relative to the effect
    float Scale = 1;
    // one of many similar sprites: where they overlap, only the brightest is shown, not their sum
    bool IsOfCrowd = false;
    Vector2 Turn{1, 0};        // cosine and sine of its own rotation
    uint8_t CurrentAlpha = 0;  // the opacity at the last drawing, from which the sprite can be faded out
    uint8_t AlphaOverride = 0;
    bool ShouldOverrideAlpha = false;
};

// A running effect. It moves to a target, along a path or with its parent, starts the events of its record at their
// times, and at its end starts the effect that follows. `FxManager` makes these objects and reuses them, so keep an
// `FxHandle`. Main thread.
class FxObject : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;  // an event may end all effects
    enum Flag {
        None = 0,
        Dead = 1,
        LensFlare = 2,
        // The next three choose the effect that follows this one: `Hit`, `Miss` or the impact on an obstacle.
        DeathTypeHit = 4,
        DeathTypeDistance = 8,
        DeathTypeObstacle = 4096,
        DeathTypeCustom = DeathTypeHit | DeathTypeDistance | DeathTypeObstacle,
        UseViewport1 = 16,
        TargetShielded = 32,
        TargetShip = 64,
        SpriteUseObjectTime = 128,  // the age of its sprites is `SequencerTime`
        ShowWhenParentDead = 512,
        TrackParentPosition = 1024,
        UserSequencerTime = 2048,  // the owner sets `SequencerTime`, and ends the effect
        // the effect and those that follow it keep their size in a crowd, where others become smaller
        Matters = 8192,
    };

    // ---- Fields that the owner may change in each frame ----
    int Flags = 0;
    Vector2 Pos{0};  // y goes down
    float PosZ = 0;  // depth
    Vector2 Dir{0};  // units per second, unless it flies along a path
    float LightDepth = 0;
    float Intensity = 1;            // a factor for size and light
    float IntensityMultiplier = 1;  // a factor for the size of its sprites
    float AlphaMultiplier = 1;
    // below 1 if there are effects of the same kind in this place already; the effects that follow get it, too
    float OwnCrowdScale = 1;
    float TimeToLive = 0, TotalLiveTime = 0;  // seconds
    float SequencerTime = 0;                  // the time that decides which of its events are due
    bool InViewFrustum = true;                // false: its sprites are outside of the view and aren't drawn
    int PendingTriggerNumber = 0;             // for sprites whose keyframes depend on this number and not on the time
    std::vector<FxSprite> Sprites;
    Ref<FxGang> Gang;

    void SetVisible(bool value) { mIsVisible = value; }
    bool IsVisible() const { return mIsVisible && mIsParentVisible; }
    void SetPosition(const Vector2& position) { Pos = position; }
    void SetTarget(const Vector2& target);  // the position that the effect reaches at the end of its life
    void SetLiveTime(float seconds) { TimeToLive = TotalLiveTime = seconds; }
    void SetParent(const FxObject& parent) { mParent = FxHandle(const_cast<FxObject&>(parent)); }
    void RestartTrail() { mTrail.Restart(*this); }  // call it when the effect has jumped to another place
    bool IsSpritesCreated() const;
    // the path is bent as the effect's record says; a straight flight needs no path
    void InitPath(const Vector2& target);
    void DropPath() { mPath.Points.clear(); }
    bool HasPath() const { return !mPath.Points.empty(); }
    Vector2 Ahead() const;     // the direction of its sprites: that of its flight, or up while it hardly moves
    float CrowdScale() const;  // 1: all is shown at full size; less in a crowd

    // ---- Only for projectiles ----
    // The intensity of the effect that follows a hit, per unit of `ModAoESize`.
    static constexpr float INTENSITY_BY_AOE = 0.05f;
    std::string ProjectileWeaponImpactFx;   // what `DeathTypeObstacle` shows
    Vector2 ObstacleCollisionDirection{0};  // away from the obstacle, on the screen; or none
    float ModAoESize = 0;
    Ref<SoundInitParams> HitSound, RicochetSound, FlyingSound;
    void PlayFlyingSound();

    const FxObjectDescrParams* Params() const;           // null after the effect has ended
    uint32_t InternalId() const { return mInternalId; }  // 0 after the effect has ended

    // ---- Called by the `FxManager` ----
    void Reset(Ref<FxDescr> descr, uint32_t internalId);
    void Update(float dt);
    // starts events that are due, and leaves sprites on the way from `from`
    void UpdateEvents(float dt, const Vector2& from);
    void Draw(float now);  // draws the sprites, and removes those whose time is over
    void Dispose();
    int Depth = 0;  // how many effects led to this one, each of which made the next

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
    float mEmissionRate = 0;  // the fraction of the next emission that has accumulated
    Hermite2d mPath;
    FxTrail mTrail;
    std::vector<FxEngineParticleSystem> mParticles;
    std::vector<std::pair<const FxEvent*, int>> mRandomFrames;
    Ref<Light> mLight;
    int mPreviousTrigger = 0, mCurrentTrigger = 0;
    float mTriggerStartTime = 0;
};

}  // namespace qd
