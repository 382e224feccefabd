#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Which objects of the interface take input while a tutorial explains something. Each object counts how often it was
// added, so two scripts don't release each other's. Main thread.
class InputLock {
public:
    static constexpr std::string_view FREE_TAG = "IgnoreTutorialLock";  // objects with it are never locked
    static inline bool LockUIInput = false;                             // true: nothing takes input

    static void AddInputLockObject(SceneObject& object);  // once there is one such object, nothing else takes input
    static void RemoveInputLockObject(SceneObject& object);
    // Once there are such parents, the lock holds only for what is below one of them.
    static void AddLockInputRequiredParent(SceneObject& parent);
    static void RemoveLockInputRequiredParent(SceneObject& parent);
    static void ClearAllLockData();

    static bool Allows(const SceneObject& object);
};

}  // namespace qd
