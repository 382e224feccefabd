#pragma once
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"
#include <optional>

namespace qd {

class InterfaceArea;

// An object relative to which another one is placed. What counts is the rectangle of its widget or panel, or, if it has
// neither, its position.
class FollowedTarget {
public:
    bool Set(SceneObject* object);  // returns false if it is the same object as before
    // Whether its place or rectangle has changed since the last call. `parent` is the follower's parent. If the target
    // is that parent, only its rectangle counts, since the follower moves with it.
    bool HasChanged(const SceneObject* parent);
    Rect In(const SceneObject& space) const;  // its rectangle in the coordinates of `space`
private:
    WeakRef<SceneObject> mObject;
    WeakRef<InterfaceArea> mArea;
    uint32_t mMoves = 0;
    Rect mRect;
};

// Keeps its place relative to other objects. It is updated when it joins, and in each frame in which one of these
// objects has changed.
class Follower {
public:
    // Updates followers, tables and labels until nothing moves any more. Called once a frame, before the interface is
    // drawn.
    static void UpdateAll();
protected:
    ~Follower() { Leave(); }
    void Join();
    void Leave();
    virtual bool HasTargetChanged() = 0;
    virtual void Follow() = 0;
    // The object that problems are reported for; null for followers that aren't components.
    virtual const SceneObject* Placed() const;
private:
    static std::vector<Follower*> sAll;  // null for a follower that has left during an update
};

// The rectangle around all active widgets on an object and in its subtree, in the coordinates of `space`. For the
// content of a clipping panel, only the panel's region counts.
std::optional<Rect> BoundsOf(const SceneObject& object, const SceneObject& space);
// The same in the object's own coordinates, without the widgets on the object itself.
std::optional<Rect> ChildrenBounds(const SceneObject& object);
Rect MapRect(const Rect& rect, const SceneObject& from, const SceneObject& to);

}  // namespace qd
