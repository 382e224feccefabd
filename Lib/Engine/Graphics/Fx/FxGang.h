#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class FxObject;
class GfxMesh;

// Small things that fly around an effect and belong to it: drones, fighters, sparks. Each has an effect of its own and
// may have a model, and they can shoot. Their number is fixed: dead ones have an intensity of 0. The owner of the
// effect may steer them. Main thread.
class FxGang : public Disposable {
public:
    // What a member flies to: its parent, a place near the parent, or a ring around the parent's course.
    enum class TargetType { Parent, ParentVariation, OrbitParent2D };
    // Follow: moves straight to its target. Simulate: steers towards it. StopAtTarget: steers towards it and disappears
    // there.
    enum class SimulationType { Follow, Simulate, StopAtTarget };
    enum class ActionType { Follow, Attack, Idle };
    struct Member {
        Member();
        Vector3 Position{0}, Velocity{0}, Target{0};  // z is the depth
        Vector3 Offset{0};                            // its distance from the parent when the target changed
        float Scale = 1, Intensity = 1;
        Vector2 Variation;  // random numbers of this member, each from 0.1 to 1.1
        FxHandle Fx;
        Ref<GfxMesh> Model;
        bool IsAlive() const { return Intensity > 0.001f; }
    };

    // Makes the gang that an event of an effect describes. Null for other kinds of events.
    static Ref<FxGang> Make(const FxObjectEventParams& event, FxObject& parent);
    FxGang(FxObject& parent, const GangCore& core, const GangProjectile& projectile);
    void Dispose() override;
    void Update(float dt);  // call it once a frame, after the parent has moved

    virtual void InitPositions(const Vector3& position) = 0;  // puts all members at this position
    virtual void SetCurrentTargetType(TargetType value);
    TargetType CurrentTargetType() const { return mCurrentTargetType; }
    virtual void SetCurrentActionType(ActionType value) { mCurrentActionType = value; }
    ActionType CurrentActionType() const { return mCurrentActionType; }
    SimulationType CurrentSimulationType = SimulationType::Follow;
    // how fast members change over to a new type of target: 1 takes a second, 0.5 two seconds
    float TargetSwitchoverSpeed = 0.5f;
    bool ForceStraightToHull = false;  // the members fly straight to their parent until the first one arrives

    std::vector<Member>& Members() { return mMembers; }
    const std::vector<Member>& Members() const { return mMembers; }
    const GangProjectile& Projectile() const { return mProjectile; }
    std::optional<Vector2> AverageCenter() const;  // the average position of the living members
    int VisibleMembersOnDead = 0;                  // how many members are still visible when their owner is dead
    // Some members shoot at `target`, as often as their record says. Returns the last shot, if any.
    FxHandle FireProjectiles(const Vector2& target, int flags, float dt);

protected:
    virtual void Simulate(float dt) = 0;  // `dt` is at most a thirtieth of a second
    virtual void Place(Member& member, FxObject* fx) = 0;
    Vector3 ParentPosition() const;
    void AddMembers(const Vector3& position);
    // Moves a member to this position, without leaving a trail.
    static void Begin(Member& member, const Vector3& position);

    FxObject& mParent;      // owns this
    const GangCore& mCore;  // a part of the parent's record
    std::vector<Member> mMembers;
    float mTargetSwitchoverFactor = 1;  // 0: the old targets; 1: the new ones
private:
    void Render();
    void OnModelRecordLoaded(Ref<ZelObject> asset);
    const GangProjectile& mProjectile;
    TargetType mCurrentTargetType = TargetType::OrbitParent2D;
    ActionType mCurrentActionType = ActionType::Follow;
};

// A gang whose members each chase a target of their own around the parent.
class FxSwarm : public FxGang {
public:
    FxSwarm(const FxObjectEventSwarmParams& params, FxObject& parent);
    void InitPositions(const Vector3& position) override;
    void SetCurrentTargetType(TargetType value) override;
private:
    static constexpr float FOLLOW_REACTION_SPEED = 50;  // per second
    void Simulate(float dt) override;
    void Place(Member& member, FxObject* fx) override;
    Vector3 TargetOf(Member& member, size_t index) const;
    const FxObjectEventSwarmParams& mParams;
    float mFollowAngleOffset = 0;  // degrees
};

// A flock: its members keep close together without touching, and circle around places where their parent has been. All
// are dead until `InitPositions`.
class FxBoid : public FxGang {
public:
    FxBoid(const FxObjectEventBoidParams& params, FxObject& parent);
    void InitPositions(const Vector3& position) override;
    void SetCurrentActionType(ActionType value) override;
private:
    static constexpr float DEPTH = -800;  // the z of the members' models and effects
    void Simulate(float dt) override;
    void Place(Member& member, FxObject* fx) override;
    void FlyHome(float dt);
    Vector2 Steering(const Member& member) const;
    Vector3 OrbitOf(const Member& member) const;
    const FxObjectEventBoidParams& mParams;
    Vector3 mSmoothPosition;                               // follows the position of the parent
    FxObjectEventBoidActionParams mAction, mTargetAction;  // the first becomes the second bit by bit
    float mActionBlend = 1;
};

}  // namespace qd
