#pragma once
#include "Platform/Scene/SceneObject.h"

namespace qd {

// While a tutorial explains something, this class restricts which objects of the interface receive input. Adding an
// object twice requires removing it twice, so that two scripts don't disturb each other. Main thread only.
class InputLock {
public:
    // an object with this tag always receives input
    static constexpr std::string_view FREE_TAG = "IgnoreTutorialLock";
    // while this is true, no object receives input, except those with `FREE_TAG`
    static inline bool LockUIInput = false;

    static void AddInputLockObject(SceneObject& object);  // while there are such objects, no others receive input
    static void RemoveInputLockObject(SceneObject& object);
    // While there are such parents, `AddInputLockObject` only restricts the objects below them.
    static void AddLockInputRequiredParent(SceneObject& parent);
    static void RemoveLockInputRequiredParent(SceneObject& parent);
    static void ClearAllLockData();

    static bool Allows(const SceneObject& object);
};

}  // namespace qd
