#pragma once
#include "Lib/Engine/Entity/Entity.h"
#include <optional>

namespace qd {

// Used by scripts that guide the player, such as tutorials. An invisible entity in front of all others: the player can
// only tap the listed entities.
class LockInputToEntity : public Entity {
public:
    const std::vector<Ref<Entity>>& LockedEntities() const { return mEntities; }
    void SetLockedEntities(std::vector<Ref<Entity>> value) { mEntities = std::move(value); }
    // whether the player can tap children of the listed entities, too
    void SetIncludeChildren(bool value) { mIncludeChildren = value; }
    // If this is set, the lock only concerns these entities and their descendants. The player can tap all others as
    // usual.
    using Parents = std::optional<std::vector<Ref<Entity>>>;
    const Parents& InputLockParentRestrictions() const { return mInputLockParentRestrictions; }
    void SetInputLockParentRestrictions(Parents value) { mInputLockParentRestrictions = std::move(value); }

    Entity* FindThisAt(const Vector2& point) override;
    bool OnInputChanged(ACTION_TYPE action) override;
    void Dispose() override;
private:
    std::vector<Ref<Entity>> mEntities;
    Parents mInputLockParentRestrictions;
    bool mIncludeChildren = false;
    // True while this entity searches for the entities behind it. It then ignores itself.
    bool mEntered = false;
};

}  // namespace qd
