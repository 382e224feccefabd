#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Restricts which objects of the interface receive input while a tutorial explains something. Each object counts how
// often it was added, so that two scripts can't remove each other's objects. Main thread.
class InputLock {
public:
    static constexpr std::string_view FREE_TAG = "IgnoreTutorialLock";  // objects with this tag are never locked
    static inline bool LockUIInput = false;                             // true: no object receives input

    static void AddInputLockObject(SceneObject& object);  // once there is such an object, no other one receives input
    static void RemoveInputLockObject(SceneObject& object);
    // Once there are such parents, only objects in their subtrees are locked.
    static void AddLockInputRequiredParent(SceneObject& parent);
    static void RemoveLockInputRequiredParent(SceneObject& parent);
    static void ClearAllLockData();

    static bool Allows(const SceneObject& object);
};

}  // namespace qd
