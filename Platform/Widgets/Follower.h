#pragma once
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"
#include <optional>

namespace qd {

class InterfaceElement;

// An object next to which another one is placed. Its rectangle is that of its widget or panel. If it has neither, only
// its position counts.
class FollowedTarget {
public:
    bool Set(SceneObject* object);  // returns false if `object` was the target already
    // Whether the object's position or rectangle has changed since the last call. `parent` is the parent of the object
    // that follows. If `parent` is also the target, its position doesn't matter, since children move with their parent.
    bool HasChanged(const SceneObject* parent);
    Rect In(const SceneObject& space) const;  // returns its rectangle in the coordinates of `space`
private:
    WeakRef<SceneObject> mObject;
    WeakRef<InterfaceElement> mElement;
    uint32_t mMoves = 0;
    Rect mRect;
};

// Keeps an object's position relative to others. `Follow` is called at the beginning, and in each frame in which one of
// the others has changed.
class Follower {
public:
    // Updates all followers, tables and labels until nothing moves any more. Called once a frame, before the interface
    // is drawn.
    static void UpdateAll();
protected:
    ~Follower() { Leave(); }
    void Join();
    void Leave();
    virtual bool HasTargetChanged() = 0;
    virtual void Follow() = 0;
    // The object that is named in error messages; null for followers that aren't components.
    virtual const SceneObject* Placed() const;
private:
    static std::vector<Follower*> sAll;  // null for a follower that was removed during an update
};

// Returns the rectangle around all active widgets of an object and of the objects below it, in the coordinates of
// `space`. A panel that clips its content counts with its visible region.
std::optional<Rect> BoundsOf(const SceneObject& object, const SceneObject& space);
// Like `BoundsOf`, but without the object's own widget, and in the object's own coordinates.
std::optional<Rect> ChildrenBounds(const SceneObject& object);
Rect MapRect(const Rect& rect, const SceneObject& from, const SceneObject& to);

}  // namespace qd
