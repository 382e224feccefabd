/*
 * Turns the ids that a script names into the set of things that stay usable. Entities go to a
 * `LockInputToEntity` below the script dialog entity, and interface objects are registered with
 * the platform's `InputLock`. A new lock first clears the previous one, then combines the ids with
 * the always enabled and the manually enabled ones. The restriction to parents is separate state
 * that outlasts a lock. `sUILocks` is shared by the scripts, so each must give back its own lock.
 */
#include "Lib/Engine/Script/ScriptInputLock.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InputLock.h"

namespace qd {

ScriptInputLock::ScriptInputLock(ScriptInstance& owner) : mOwner(&owner) {}

// An interface object wins over an entity with the same id, so one id never yields both.
ScriptInputLock::Found ScriptInputLock::FindScriptObjects(std::string_view ids) const {
    Found found;
    if (ids.empty()) return found;
    for (std::string_view id : Split(ids, ',')) {
        if (SceneObject* object = ScriptIDRegistry::Inst().GetObject(id)) found.Objects.emplace_back(object);
        else if (Entity* entity = mOwner->GetEntity(id)) found.Entities.emplace_back(entity);
    }
    return found;
}

void ScriptInputLock::CreateLockedEntity() {
    if (mLockedEntity) return;
    mLockedEntity = New<LockInputToEntity>();
    mLockedEntity->Id = "lock";
    Entity* front = EntityManager::Inst().ScriptDialogEntity();
    DebugUtils::Assert(front, "Cannot find entity: ", "scriptdialog");
    if (front) front->AddChildAt(mLockedEntity, 0).Init();
}

// Adds the objects that the player can press: `named` itself or, if it has no `HitArea`, its descendants with a
// `HitArea`.
static void AddUsable(std::vector<Ref<SceneObject>>& usable, const Ref<SceneObject>& named) {
    // `below` is empty both if `named` has its own `HitArea` and if there is none under it; then
    // `named` itself is added. A panel without one but with two buttons adds the two buttons.
    // Inactive ones count, as they may appear during the lock.
    const auto below = named->Get<HitArea>() ? std::vector<HitArea*>()
                                             : named->GetAllInSubtree<HitArea>(Inactive::INCLUDE);
    for (const HitArea* area : below) usable.emplace_back(&area->Object());
    if (below.empty()) usable.push_back(named);
}

void ScriptInputLock::LockInputToEntityObject(std::string_view ids, Of of) {
    CreateLockedEntity();
    // Must come before the loop, which appends to `mLockedSceneObjects`.
    ClearInputLocks();
    std::vector<Ref<Entity>> entities = mManualEnabledEntities;
    for (std::string_view list : {std::string_view(mAlwaysEnableEntities), ids}) {
        Found found = FindScriptObjects(list);
        std::ranges::move(found.Entities, std::back_inserter(entities));
        for (const Ref<SceneObject>& object : found.Objects) AddUsable(mLockedSceneObjects, object);
    }
    mLockedEntity->SetLockedEntities(std::move(entities));
    mLockedEntity->SetIncludeChildren(of == Of::ALL_BELOW);
    // The ids are looked up again, since entities may have appeared or changed since
    // `SetInputLockOnlyOnParents`.
    if (mInputLockParentRestrictions.empty()) mLockedEntity->SetInputLockParentRestrictions({});
    else mLockedEntity->SetInputLockParentRestrictions(FindScriptObjects(mInputLockParentRestrictions).Entities);
    for (const Ref<SceneObject>& object : mLockedSceneObjects) qd::InputLock::AddInputLockObject(*object);
    // a finger that is already on the screen has no effect any more
    InputManager::Inst().ClearInputBuffer();
}

void ScriptInputLock::LockAllInput() {
    LockInputToEntityObject({}, Of::ENTITIES);
    // The switch for the whole interface is used only if no interface object has to stay usable.
    if (mLockedSceneObjects.empty()) LockUI(true);
}

void ScriptInputLock::LockUI(bool isLocked) {
    // A script counts at most once, however often it locks. With two scripts locking, `sUILocks`
    // is 2; when one unlocks it is 1 and the interface stays locked until the other does too.
    if (std::exchange(mLocksUI, isLocked) == isLocked) return;
    sUILocks += isLocked ? 1 : -1;
    qd::InputLock::LockUIInput = sUILocks > 0;
}

void ScriptInputLock::ClearInputLocks() {
    LockUI(false);
    for (const Ref<SceneObject>& object : std::exchange(mLockedSceneObjects, {}))
        qd::InputLock::RemoveInputLockObject(*object);
    if (mLockedEntity) mLockedEntity->SetLockedEntities({});
}

void ScriptInputLock::StopLockingInput() {
    ClearInputLocks();
    if (!mLockedEntity) return;
    mLockedEntity->Unlink();
    SafeDispose(mLockedEntity);
}

void ScriptInputLock::SetInputLockOnlyOnParents(std::string_view ids) {
    ClearInputParentLockRestriction();
    if (ids.empty()) return;
    Found found = FindScriptObjects(ids);
    // Kept as text so that each later lock can apply it to its entities.
    mInputLockParentRestrictions = ids;
    mLockedSceneObjectParents = std::move(found.Objects);
    if (mLockedEntity) mLockedEntity->SetInputLockParentRestrictions(std::move(found.Entities));
    for (const Ref<SceneObject>& parent : mLockedSceneObjectParents) qd::InputLock::AddLockInputRequiredParent(*parent);
}

void ScriptInputLock::ClearInputParentLockRestriction() {
    if (mLockedEntity) mLockedEntity->SetInputLockParentRestrictions({});
    for (const Ref<SceneObject>& parent : std::exchange(mLockedSceneObjectParents, {}))
        qd::InputLock::RemoveLockInputRequiredParent(*parent);
    mInputLockParentRestrictions.clear();
}

void ScriptInputLock::ManualEnableInputOnEntity(Entity& entity) {
    const Ref<Entity> held(&entity);
    if (std::ranges::find(mManualEnabledEntities, held) != mManualEnabledEntities.end()) return;
    mManualEnabledEntities.push_back(held);
    if (!mLockedEntity) return;
    // `SetLockedEntities` replaces the whole list, so the current one is copied and extended. This
    // makes the change work during a lock.
    std::vector<Ref<Entity>> entities = mLockedEntity->LockedEntities();
    entities.push_back(held);
    mLockedEntity->SetLockedEntities(std::move(entities));
}

void ScriptInputLock::RemoveManualEnableInput(Entity& entity) {
    std::erase(mManualEnabledEntities, Ref<Entity>(&entity));
    if (!mLockedEntity) return;
    std::vector<Ref<Entity>> entities = mLockedEntity->LockedEntities();
    // Also removes the entity if the ids of the current lock named it.
    std::erase(entities, Ref<Entity>(&entity));
    mLockedEntity->SetLockedEntities(std::move(entities));
}

void ScriptInputLock::Dispose() {
    Disposable::Dispose();
    // The interface locks live outside this object and would outlast the script if they weren't
    // released here.
    StopLockingInput();
    ClearInputParentLockRestriction();
    mManualEnabledEntities.clear();
}

}  // namespace qd
