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
    float BirthTime;               // on the clock of the effects
    float LifeTimeMultiplier = 1;  // it ages at this rate
    Vector3 Offset{0};             // ahead of the effect, beside it, and its depth
    float Scale = 1;
    bool IsOfCrowd = false;    // made in a crowd: only the brightest of them shows, not their sum
    Vector2 Turn{1, 0};        // cosine and sine of its own rotation
    uint8_t CurrentAlpha = 0;  // as it was drawn last; fade it out from there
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
        // These three choose the effect that follows this one when it ends: `Hit`, `Miss` or an obstacle's impact.
        DeathTypeHit = 4,
        DeathTypeDistance = 8,
        DeathTypeObstacle = 4096,
        DeathTypeCustom = DeathTypeHit | DeathTypeDistance | DeathTypeObstacle,
        UseViewport1 = 16,
        TargetShielded = 32,
        TargetShip = 64,
        SpriteUseObjectTime = 128,  // its sprites are as old as `SequencerTime` says
        ShowWhenParentDead = 512,
        TrackParentPosition = 1024,
        UserSequencerTime = 2048,  // the owner sets `SequencerTime`, and ends the effect
        // in a crowd it and what follows it keep their size, others become smaller
        Matters = 8192,
    };

    // ---- For owners, who may write them in each frame ----
    int Flags = 0;
    Vector2 Pos{0};  // y goes down
    float PosZ = 0;  // depth
    Vector2 Dir{0};  // units per second, unless it flies along a path
    float LightDepth = 0;
    float Intensity = 1;            // of size and light
    float IntensityMultiplier = 1;  // of its sprites' size
    float AlphaMultiplier = 1;
    // less where others of its kind are in the same place already; passed on to what follows it
    float OwnRoom = 1;
    float TimeToLive = 0, TotalLiveTime = 0;  // seconds
    float SequencerTime = 0;                  // on the time line of its events
    bool InViewFrustum = true;                // false: its sprites aren't drawn
    int PendingTriggerNumber = 0;             // for sprites whose keyframes follow it, not the time
    std::vector<FxSprite> Sprites;
    Ref<FxGang> Gang;

    void SetVisible(bool value) { mIsVisible = value; }
    bool IsVisible() const { return mIsVisible && mIsParentVisible; }
    void SetPosition(const Vector2& position) { Pos = position; }
    void SetTarget(const Vector2& target);  // where it is when its time is over
    void SetLiveTime(float seconds) { TimeToLive = TotalLiveTime = seconds; }
    void SetParent(const FxObject& parent) { mParent = FxHandle(const_cast<FxObject&>(parent)); }
    void RestartTrail() { mTrail.Restart(*this); }  // after a jump
    bool IsSpritesCreated() const;
    void InitPath(const Vector2& target);  // bent as its record says; a straight way needs no path
    void DropPath() { mPath.Points.clear(); }
    bool HasPath() const { return !mPath.Points.empty(); }
    Vector2 Ahead() const;  // to where its sprites look: up while it hardly moves
    float Room() const;     // 1: it shows all of itself; less in a crowd

    // ---- For projectiles ----
    // The intensity of the effect that follows a hit, per unit of `ModAoESize`.
    static constexpr float INTENSITY_BY_AOE = 0.05f;
    std::string ProjectileWeaponImpactFx;   // what `DeathTypeObstacle` shows
    Vector2 ObstacleCollisionDirection{0};  // away from the obstacle, on the screen; or none
    float ModAoESize = 0;
    Ref<SoundInitParams> HitSound, RicochetSound, FlyingSound;
    void PlayFlyingSound();

    const FxObjectDescrParams* Params() const;           // null once it has ended
    uint32_t InternalId() const { return mInternalId; }  // 0 once it has ended

    // ---- For the manager ----
    void Reset(Ref<FxDescr> descr, uint32_t internalId);
    void Update(float dt);
    // starts events that are due, and leaves sprites on the way from `from`
    void UpdateEvents(float dt, const Vector2& from);
    void Draw(float now);  // draws its sprites, and removes those whose time is over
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
    float mEmissionRate = 0;  // the part of the next emission that is due by now
    Hermite2d mPath;
    FxTrail mTrail;
    std::vector<FxEngineParticleSystem> mParticles;
    std::vector<std::pair<const FxEvent*, int>> mRandomFrames;
    Ref<Light> mLight;
    int mPreviousTrigger = 0, mCurrentTrigger = 0;
    float mTriggerStartTime = 0;
};

}  // namespace qd
