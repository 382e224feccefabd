/*
 * Hands out scene objects by template name, reusing freed ones before it instantiates new ones.
 * Freed objects wait, inactive, below a holder object until `Alloc` detaches and activates them.
 */
#include "Lib/Core/Utils/SceneObjectPool.h"

namespace qd {

SceneObjectPool::SceneObjectPool(std::string_view name, SceneObject* debugParent)
    : mHolder(New<SceneObject>(name, debugParent)) {}

SceneObject* SceneObjectPool::Alloc(std::string_view name) {
    auto entry = mPool.find(name);
    while (entry != mPool.end() && !entry->second.empty()) {
        // Takes the entry out of the list first, so that destroyed objects are also removed on the
        // way.
        const Ref<SceneObject> object = std::move(entry->second.back());
        entry->second.pop_back();
        if (!object) continue;  // the object was destroyed while it was in the pool
        object->SetParent(nullptr);
        object->SetActive(true);
        return object.Get();
    }
    const std::string path = std::string(name) + ".template";
    const Template* source = LoadFromResourcesImmediately ? LoadFromResourcesImmediately(path) : Template::Find(path);
    if (!source) {
        log.Error("Failed to load ", name);
        return nullptr;
    }
    SceneObject& object = source->Instantiate();
    object.SetName(name);
    return &object;
}

void SceneObjectPool::Free(std::string_view name, SceneObject& object) {
    if (!mHolder) return object.Destroy();  // the pool has been disposed
    // The name must be the one used for `Alloc`, and an object must be freed only once; otherwise
    // two users would get the same one.
    mPool[std::string(name)].emplace_back(&object);
    object.SetParent(mHolder.Get());
    object.SetActive(false);
}

void SceneObjectPool::Dispose() {
    SafeDispose(mHolder);
    mPool.clear();
    Disposable::Dispose();
}

}  // namespace qd
