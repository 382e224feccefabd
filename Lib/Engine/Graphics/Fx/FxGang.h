#pragma once
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class FxObject;
class GfxMesh;

// A group of small things that fly around an effect, such as drones, fighters or sparks. Each member has an effect of
// its own, may have a model, and can shoot. Main thread.
class FxGang : public Disposable {
public:
    // Where a member flies: to its parent, to a position near the parent, or in a circle around the parent.
    enum class TargetType { Parent, ParentVariation, OrbitParent2D };
    // `Follow`: flies straight to its target. `Simulate`: steers towards it. `StopAtTarget`: steers towards it, and
    // disappears when it arrives.
    enum class SimulationType { Follow, Simulate, StopAtTarget };
    enum class ActionType { Follow, Attack, Idle };
    struct Member {
        Member();
        Vector3 Position{0}, Velocity{0}, Target{0};  // z is the depth
        Vector3 Offset{0};                            // the distance to the parent when the target last changed
        float Scale = 1, Intensity = 1;
        Vector2 Variation;  // random numbers from 0.1 to 1.1, which make members different from each other
        FxHandle Fx;
        Ref<GfxMesh> Model;
        bool IsAlive() const { return Intensity > 0.001f; }
    };

    // Null if `event` doesn't describe a group of flying things.
    static Ref<FxGang> Make(const FxObjectEventParams& event, FxObject& parent);
    FxGang(FxObject& parent, const GangCore& core, const GangProjectile& projectile);
    void Dispose() override;
    void Update(float dt);  // call this once a frame, after the parent has moved

    virtual void InitPositions(const Vector3& position) = 0;
    virtual void SetCurrentTargetType(TargetType value);
    TargetType CurrentTargetType() const { return mCurrentTargetType; }
    virtual void SetCurrentActionType(ActionType value) { mCurrentActionType = value; }
    ActionType CurrentActionType() const { return mCurrentActionType; }
    SimulationType CurrentSimulationType = SimulationType::Follow;
    // How fast members change to a new type of target: at 1 this takes one second, at 0.5 two seconds.
    float TargetSwitchoverSpeed = 0.5f;
    bool ForceStraightToHull = false;  // all members fly straight to their ship, until one of them has arrived

    std::vector<Member>& Members() { return mMembers; }
    const std::vector<Member>& Members() const { return mMembers; }
    const GangProjectile& Projectile() const { return mProjectile; }
    std::optional<Vector2> AverageCenter() const;
    int VisibleMembersOnDead = 0;  // how many members stay visible when their owner is dead
    // Random members shoot at `target`, as often as `GangProjectile` says. Returns the last new shot, or an empty
    // handle if there is none.
    FxHandle FireProjectiles(const Vector2& target, int flags, float dt);

protected:
    virtual void Simulate(float dt) = 0;  // `dt` is at most 1/30 of a second
    virtual void Place(Member& member, FxObject* fx) = 0;
    Vector3 ParentPosition() const;
    void AddMembers(const Vector3& position);
    // Moves a member to a position without drawing a trail.
    static void Begin(Member& member, const Vector3& position);

    FxObject& mParent;      // owns this object
    const GangCore& mCore;  // belongs to the parent's parameters
    std::vector<Member> mMembers;
    float mTargetSwitchoverFactor = 1;  // the progress of the change to new targets, from 0 to 1
private:
    void Render();
    void OnModelRecordLoaded(Ref<ZelObject> asset);
    const GangProjectile& mProjectile;
    TargetType mCurrentTargetType = TargetType::OrbitParent2D;
    ActionType mCurrentActionType = ActionType::Follow;
};

// A group in which each member has a target of its own near the parent.
class FxSwarm : public FxGang {
public:
    FxSwarm(const FxObjectEventSwarmParams& params, FxObject& parent);
    void InitPositions(const Vector3& position) override;
    void SetCurrentTargetType(TargetType value) override;
private:
    static constexpr float FOLLOW_REACTION_SPEED = 50;
    void Simulate(float dt) override;
    void Place(Member& member, FxObject* fx) override;
    Vector3 TargetOf(Member& member, size_t index) const;
    const FxObjectEventSwarmParams& mParams;
    float mFollowAngleOffset = 0;  // in degrees
};

// A group that flies like a flock of birds: its members stay close together without touching each other, and circle
// around positions where their parent has been. All members are dead until `InitPositions` is called.
class FxBoid : public FxGang {
public:
    FxBoid(const FxObjectEventBoidParams& params, FxObject& parent);
    void InitPositions(const Vector3& position) override;
    void SetCurrentActionType(ActionType value) override;
private:
    static constexpr float DEPTH = -800;  // the z coordinate of the members' models and effects
    void Simulate(float dt) override;
    void Place(Member& member, FxObject* fx) override;
    void FlyHome(float dt);
    Vector2 Steering(const Member& member) const;
    Vector3 OrbitOf(const Member& member) const;
    const FxObjectEventBoidParams& mParams;
    Vector3 mSmoothPosition;
    FxObjectEventBoidActionParams mAction, mTargetAction;  // `mAction` gradually becomes `mTargetAction`
    float mActionBlend = 1;
};

}  // namespace qd
