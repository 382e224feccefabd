#pragma once
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"
#include <optional>

namespace qd {

class InterfaceArea;

// An object that something else keeps its place by: its widget or panel, or the point where it is.
class FollowedTarget {
public:
    bool Set(SceneObject* object);  // false when it is the same
    // Whether its place or rectangle has changed since the last call. `parent` is that of the follower. When it is the
    // target itself, only its rectangle counts, as the follower moves along.
    bool HasChanged(const SceneObject* parent);
    Rect In(const SceneObject& space) const;  // seen from there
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
    virtual const SceneObject* Placed() const;  // for reports: the object of a component
private:
    static std::vector<Follower*> sAll;  // null: left while they were updated
};

// The rectangle around all widgets on and below an object that are active, seen from another one; of what lies in a
// clipping panel only its region.
std::optional<Rect> BoundsOf(const SceneObject& object, const SceneObject& space);
std::optional<Rect> BoundsBelow(const SceneObject& object);  // without its own widgets, seen from itself
Rect MapRect(const Rect& rect, const SceneObject& from, const SceneObject& to);

}  // namespace qd
