#pragma once
#include "Lib/Engine/Entity/LockInputToEntity.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class ScriptInstance;

// What the player may touch while a script explains something: named parts of the interface and entities, and nothing
// else. Each script has one. It holds the entities by a lock in front of their tree, the interface by the toolkit's own
// lock. Main thread.
class ScriptInputLock : public Disposable {
public:
    explicit ScriptInputLock(ScriptInstance& owner);
    void Dispose() override;

    // Ids are script ids or paths of entities, with commas between them. Names that nobody bears are left out.
    enum class Of { ENTITIES, ALL_BELOW };
    void LockInputToEntityObject(std::string_view ids, Of of);
    void LockAllInput();  // but what is always free
    void StopLockingInput();
    void SetAlwaysEnableEntities(std::string_view ids) { mAlwaysEnableEntities = ids; }  // from the next lock on
    void SetInputLockOnlyOnParents(std::string_view ids);  // all outside of these stays free
    void ClearInputParentLockRestriction();
    void ManualEnableInputOnEntity(Entity& entity);  // stays free with each lock
    void RemoveManualEnableInput(Entity& entity);
    bool AutoLock = false;  // all is locked as soon as the script goes on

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
    static inline int sUILocks = 0;  // of all scripts
};

}  // namespace qd
