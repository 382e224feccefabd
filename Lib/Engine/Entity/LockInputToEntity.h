#pragma once
#include "Lib/Engine/Entity/Entity.h"
#include <optional>

namespace qd {

// Lies in front of the tree while a script guides the player: only the entities that it lists can be hit; it swallows
// the rest.
class LockInputToEntity : public Entity {
public:
    const std::vector<Ref<Entity>>& LockedEntities() const { return mEntities; }
    void SetLockedEntities(std::vector<Ref<Entity>> value) { mEntities = std::move(value); }
    // whether children of the listed entities can be hit, too
    void SetIncludeChildren(bool value) { mIncludeChildren = value; }
    // Only entities below these are locked. Without them, all are.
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
    bool mEntered = false;  // set while it looks for what lies behind it, so that it doesn't find itself
};

}  // namespace qd
