#pragma once
#include "Lib/Engine/Entity/LockInputToEntity.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class ScriptInstance;

// Limits what the player can use while a script explains something: only the named entities and parts of the interface
// take input. Each script has one. Entities are locked by a `LockInputToEntity`, the interface by the lock of its
// toolkit. Main thread.
class ScriptInputLock : public Disposable {
public:
    explicit ScriptInputLock(ScriptInstance& owner);
    void Dispose() override;

    // `ids` are script ids or paths of entities, with commas between them. Unknown names are ignored.
    enum class Of { ENTITIES, ALL_BELOW };
    void LockInputToEntityObject(std::string_view ids, Of of);
    void LockAllInput();  // except for what is always free
    void StopLockingInput();
    // takes effect at the next lock
    void SetAlwaysEnableEntities(std::string_view ids) { mAlwaysEnableEntities = ids; }
    void SetInputLockOnlyOnParents(std::string_view ids);  // only locks what is below these objects
    void ClearInputParentLockRestriction();
    void ManualEnableInputOnEntity(Entity& entity);  // the entity stays free at each lock
    void RemoveManualEnableInput(Entity& entity);
    bool AutoLock = false;  // locks all input whenever the script continues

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
