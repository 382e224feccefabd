#include "Platform/Widgets/InputLock.h"

namespace qd {

// The player can use only the objects in `sUsable`, unless this list is empty. If there are `sParents`, only objects
// below these parents are restricted. Destroyed objects stay in the lists until the tutorial's script removes them.
// Otherwise, `sUsable` could become empty too early, and the player could use everything.
using Entries = std::vector<Ref<SceneObject>>;
static Entries sUsable, sParents;

static void RemoveFrom(Entries& entries, SceneObject& object) {
    if (const auto entry = std::ranges::find(entries, Ref<SceneObject>(&object)); entry != entries.end())
        entries.erase(entry);
}

void InputLock::AddInputLockObject(SceneObject& object) { sUsable.emplace_back(&object); }

void InputLock::RemoveInputLockObject(SceneObject& object) { RemoveFrom(sUsable, object); }

void InputLock::AddLockInputRequiredParent(SceneObject& parent) { sParents.emplace_back(&parent); }

void InputLock::RemoveLockInputRequiredParent(SceneObject& parent) { RemoveFrom(sParents, parent); }

void InputLock::ClearAllLockData() {
    LockUIInput = false;
    sUsable.clear();
    sParents.clear();
}

bool InputLock::Allows(const SceneObject& object) {
    if (object.Tag() == FREE_TAG) return true;
    if (LockUIInput) return false;
    if (sUsable.empty() || std::ranges::any_of(sUsable, [&](const auto& usable) { return &*usable == &object; }))
        return true;
    return !sParents.empty()
        && std::ranges::none_of(sParents, [&](const auto& parent) { return object.IsInSubtreeOf(*parent); });
}

}  // namespace qd
