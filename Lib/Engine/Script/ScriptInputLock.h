#pragma once
#include "Lib/Engine/Entity/LockInputToEntity.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class ScriptInstance;

// Limits what the player can use while a script explains something: only the parts of the interface and the entities
// that the script names. Each script has its own object of this class. Main thread.
class ScriptInputLock : public Disposable {
public:
    explicit ScriptInputLock(ScriptInstance& owner);
    void Dispose() override;

    // Lets the player use only what `ids` lists: names of interface objects and paths of entities, separated by commas.
    // With `ALL_BELOW`, the player can also use the descendants of these entities. Unknown names are ignored.
    enum class Of { ENTITIES, ALL_BELOW };
    void LockInputToEntityObject(std::string_view ids, Of of);
    void LockAllInput();  // except for what `SetAlwaysEnableEntities` has listed
    void StopLockingInput();
    // Takes effect at the next lock.
    void SetAlwaysEnableEntities(std::string_view ids) { mAlwaysEnableEntities = ids; }
    // Locks then only affect these entities and their descendants.
    void SetInputLockOnlyOnParents(std::string_view ids);
    void ClearInputParentLockRestriction();
    void ManualEnableInputOnEntity(Entity& entity);  // the entity stays enabled during all locks
    void RemoveManualEnableInput(Entity& entity);
    bool AutoLock = false;  // locks all input each time the script continues

private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptInputLock>();
    struct Found {
        std::vector<Ref<Entity>> Entities;
        std::vector<Ref<SceneObject>> Objects;
    };
    Found FindScriptObjects(std::string_view ids) const;
    void CreateLockedEntity();
    void ClearInputLocks();
    void LockUI(bool isLocked);

    WeakRef<ScriptInstance> mOwner;
    Ref<LockInputToEntity> mLockedEntity;
    std::string mAlwaysEnableEntities, mInputLockParentRestrictions;
    std::vector<Ref<Entity>> mManualEnabledEntities;
    std::vector<Ref<SceneObject>> mLockedSceneObjects, mLockedSceneObjectParents;
    bool mLocksUI = false;
    static inline int sUILocks = 0;  // how many scripts have locked the interface
};

}  // namespace qd
