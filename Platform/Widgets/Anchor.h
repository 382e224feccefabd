// Components that place an object at an edge of another one, or give it the same size. Widgets and panels don't need
// them: `SideAnchors` can tie each of their sides to another object.
#pragma once
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Follower.h"

namespace qd {

enum class AnchorSide { TOP_LEFT, TOP, TOP_RIGHT, LEFT, CENTER, RIGHT, BOTTOM_LEFT, BOTTOM, BOTTOM_RIGHT };

// The base class of `Anchor` and `Stretch`. While it is enabled, it adapts to every change of the container.
class ContainerFollower : public Component, protected Follower {
    DESCRIBED(ContainerFollower, Component)
    FIELD(WeakRef<SceneObject>, m_Container);  // null for the whole screen
    DESCRIBED_END
public:
    SceneObject* Container() const { return m_Container.Get(); }
    void SetContainer(SceneObject* value) { m_Container = value; }
    void UpdateNow();
protected:
    void OnEnabled() override;
    void OnDisabled() override { Leave(); }
    bool HasTargetChanged() override;
    Rect Target() const;  // returns the container's rectangle in the parent's coordinates
    bool IsScreen() const { return !m_Container; }
private:
    FollowedTarget mTarget, mParent;
};

// Places its object at an edge, a corner or the middle of the container.
class Anchor : public ContainerFollower {
    DESCRIBED(Anchor, ContainerFollower)
    FIELD(AnchorSide, m_Side) = AnchorSide::CENTER;
    FIELD(Vector2, m_Relative);  // moves the object by this share of the container's size
    FIELD(Vector2, m_Offset);    // moves the object further, in its parent's coordinates
    DESCRIBED_END
public:
    void SetSide(AnchorSide value) { m_Side = value; }
    void SetRelative(const Vector2& value) { m_Relative = value; }
    void SetOffset(const Vector2& value) { m_Offset = value; }
private:
    void Follow() override;
};

// Makes the widget or panel of its object as large as the container.
class Stretch : public ContainerFollower {
    DESCRIBED(Stretch, ContainerFollower)
    // the share of the container's width and height; where it is 0, the size stays as it is
    FIELD(Vector2, m_Relative) = Vector2(1);
    DESCRIBED_END
public:
    void SetRelative(const Vector2& value) { m_Relative = value; }
private:
    void Follow() override;
};

}  // namespace qd
