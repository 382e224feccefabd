#pragma once
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"
#include <optional>

namespace qd {

class InterfaceArea;

// An object by which another one keeps its place: its widget or panel, or the point where it is.
class FollowedTarget {
public:
    bool Set(SceneObject* object);  // false when it is the same object as before
    // Whether its place or rectangle has changed since the last call. `parent` is that of the follower. When it is the
    // target itself, only its rectangle counts, as the follower moves along.
    bool HasChanged(const SceneObject* parent);
    Rect In(const SceneObject& space) const;  // its rectangle, seen from `space`
private:
    WeakRef<SceneObject> mObject;
    WeakRef<InterfaceArea> mArea;
    uint32_t mMoves = 0;
    Rect mRect;
};

// Keeps its place beside other things: when it joins, and in each frame in which one of them has changed.
class Follower {
public:
    // Updates followers, waiting tables and labels until nothing moves any more. Once a frame, before the interface is
    // drawn.
    static void UpdateAll();
protected:
    ~Follower() { Leave(); }
    void Join();
    void Leave();
    virtual bool HasTargetChanged() = 0;
    virtual void Follow() = 0;
    // The object that is named in reports; null for followers that aren't components.
    virtual const SceneObject* Placed() const;
private:
    static std::vector<Follower*> sAll;  // null: the follower has left during an update
};

// The rectangle around all widgets on and below an object that are active, seen from another one; of what lies in a
// clipping panel only its region.
std::optional<Rect> BoundsOf(const SceneObject& object, const SceneObject& space);
// Seen from the object. Its own widgets don't count.
std::optional<Rect> ChildrenBounds(const SceneObject& object);
Rect MapRect(const Rect& rect, const SceneObject& from, const SceneObject& to);

}  // namespace qd
