#pragma once
#include "Lib/Engine/Entity/Entity.h"
#include <optional>

namespace qd {

// An invisible entity in front of all others, through which the player can only tap the listed entities. Scripts use it
// to guide the player.
class LockInputToEntity : public Entity {
public:
    const std::vector<Ref<Entity>>& LockedEntities() const { return mEntities; }
    void SetLockedEntities(std::vector<Ref<Entity>> value) { mEntities = std::move(value); }
    // whether the player can tap children of the listed entities, too
    void SetIncludeChildren(bool value) { mIncludeChildren = value; }
    // If this is set, the lock only concerns these entities and their descendants.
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
    // true while this entity searches for the entities behind it, and so ignores itself
    bool mEntered = false;
};

}  // namespace qd
