#pragma once
#include "Lib/Engine/Entity/Entity.h"
#include <optional>

namespace qd {

// An invisible entity in front of all others, while a script guides the player. Only the entities in its list can be
// hit; all other input is used up.
class LockInputToEntity : public Entity {
public:
    const std::vector<Ref<Entity>>& LockedEntities() const { return mEntities; }
    void SetLockedEntities(std::vector<Ref<Entity>> value) { mEntities = std::move(value); }
    // whether children of the listed entities can be hit, too
    void SetIncludeChildren(bool value) { mIncludeChildren = value; }
    // Only entities below these are locked. If this isn't set, all are locked.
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
    // set during a search for the entities behind this one, so that the search doesn't find this one again
    bool mEntered = false;
};

}  // namespace qd
