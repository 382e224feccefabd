#include "Lib/Engine/Entity/LockInputToEntity.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Event/InputManager.h"

namespace qd {

static bool IsListed(const std::vector<Ref<Entity>>& list, const Entity* entity) {
    return std::ranges::any_of(list, [&](const Ref<Entity>& listed) { return listed.Get() == entity; });
}

static bool IsListedAbove(const std::vector<Ref<Entity>>& list, const Entity* entity) {
    while (entity && !IsListed(list, entity)) entity = entity->Parent();
    return entity != nullptr;
}

Entity* LockInputToEntity::FindThisAt(const Vector2& point) {
    if (mEntered) return nullptr;
    mEntered = true;
    Entity* hit = EntityManager::Inst().EntityRoot()->FindAt(point);
    mEntered = false;
    if (mInputLockParentRestrictions && !IsListedAbove(*mInputLockParentRestrictions, hit)) return hit;
    const bool isFree = hit && (mIncludeChildren ? IsListedAbove(mEntities, hit) : IsListed(mEntities, hit));
    return isFree ? hit : this;
}

// Uses up taps outside of the listed entities. Otherwise such a tap could close a menu in which the player is asked to
// press a button. Other actions, such as the Back key, work as usual.
bool LockInputToEntity::OnInputChanged(ACTION_TYPE action) {
    return action == ACTION_TYPE::Select && !InputManager::Inst().HasBeenDragged();
}

void LockInputToEntity::Dispose() {
    Entity::Dispose();
    mEntities.clear();
    mInputLockParentRestrictions.reset();
}

}  // namespace qd
