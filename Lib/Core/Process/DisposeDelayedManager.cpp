/*
 * Queues objects and disposes them later, oldest first. `DisposeObject` adds an object and then
 * notifies it: a `Disposable` directly, a scene object through `Park`, which also puts it under
 * the pool or, while there is none, on a second list that `SetDisposePoolObject` empties. `Update`
 * on its timer and `DisposeAllNow` without one both take objects out through `DisposeNext`.
 * Exceptions from notifying or disposing are logged, so one object can't stop the others.
 */
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(CachedDelayedDisposeCallComponent)

void CachedDelayedDisposeCallComponent::OnDelayedDisposeEnqueue() {
    // The list is emptied before the first call, so a receiver that causes another call here finds
    // nothing left to notify.
    for (const WeakRef<Component>& component : std::exchange(ComponentsToCallOnDisposeEnqueue, {})) {
        if (!component) continue;
        if (auto* receiver = dynamic_cast<IReceivesDelayedDisposeEnqueue*>(component.Get()))
            receiver->OnDelayedDisposeEnqueue();
        else
            log.Error("Component is not a IReceivesDelayedDisposeEnqueue: ", TypeName(typeid(*component)),
                ", SceneObject: ", component->Object().Path());
    }
}

static std::string NameOf(const ZelObject& object) {
    auto* sceneObject = dynamic_cast<const SceneObject*>(&object);
    return sceneObject ? sceneObject->Name() : TypeName(typeid(object));
}

bool DisposeDelayedManager::Enqueue(ZelObject* object) {
    if (!object) return false;
    // Searches the whole queue. A repeated request returns false, which keeps the callers from
    // notifying the object again.
    if (std::ranges::find(mToDispose, object->GetObjectHeader(), &Ref<ZelObject>::Header) != mToDispose.end()) {
        log.Warn("Object requested to dispose twice: ", NameOf(*object));
        return false;
    }
    mToDispose.emplace_back(object);
    return true;
}

void DisposeDelayedManager::Tell(auto tell) {
    try {
        tell();
    } catch (const std::exception& error) {
        log.Remote("CRITICAL.DisposeDelayedManager.DisposeObject", "Failed calling OnDisposeEnqueue: ", error);
    }
}

void DisposeDelayedManager::DisposeObject(Disposable* object) {
    if (!Enqueue(object)) return;
    if (auto* receiver = dynamic_cast<IReceivesDelayedDisposeEnqueue*>(object))
        Tell([&] { receiver->OnDelayedDisposeEnqueue(); });
}

void DisposeDelayedManager::DisposeObject(SceneObject* object) {
    // An object whose `Ref` tests false stays in the queue but isn't parked.
    if (Enqueue(object) && Ref<SceneObject>(object)) Tell([&] { Park(*object); });
}

void DisposeDelayedManager::Park(SceneObject& object) {
    if (mDisposeSceneObjectPool) {
        object.SetActive(false);
        object.SetParent(mDisposeSceneObjectPool.Get());
    } else {
        log.Warn("Disposing an object before the pool is active.");
        mObjectsPendingMoveToDisposePool.emplace_back(&object);
    }
    // The cached list replaces the search through the subtree below, so each receiver is called by
    // one of the two ways, not both.
    if (auto* cached = object.Get<CachedDelayedDisposeCallComponent>()) return cached->OnDelayedDisposeEnqueue();
    log.Warn("Object being queued to dispose is missing a ReceivesDelayedDisposeCallComponent: ", object.Name());
    // the object may already be inactive
    for (auto* receiver : object.GetAllInSubtree<IReceivesDelayedDisposeEnqueue>(Inactive::INCLUDE))
        receiver->OnDelayedDisposeEnqueue();
}

void DisposeDelayedManager::Update(float dt) {
    const size_t waiting = mToDispose.size();
    if (waiting == 0) return;
    // The timer runs only while something is waiting; an empty queue leaves the remaining time as
    // it is.
    mTimeBeforeDispose -= dt;
    if (mTimeBeforeDispose > 0) return;
    mTimeBeforeDispose = TIME_BETWEEN_DISPOSE_CALLS;
    // With 60 waiting, 60 - 50 = 10 are disposed now; with 50 or fewer, the difference is 0 and
    // the minimum of 1 applies. The inner `min` keeps the unsigned subtraction from wrapping below
    // zero.
    const size_t batch = std::max(waiting - std::min(waiting, MAX_ITEMS), MIN_DISPOSE_PER_FRAME);
    if (batch > 1)
        log.Info("Disposing ", batch, " as there are ", waiting, " items in the queue. (Min to remove: ", batch, ")");
    // Disposing an object can run code that empties the queue, hence the check before each one.
    for (size_t i = 0; i < batch && !mToDispose.empty(); ++i) DisposeNext();
}

void DisposeDelayedManager::DisposeNext() {
    // Taken off the queue before it is disposed, so that nested calls don't meet it again; `next`
    // holds the reference until the end.
    const Ref<ZelObject> next = std::move(mToDispose.front());
    mToDispose.pop_front();
    ZelObject& object = *next;
    const std::string name = NameOf(object);  // copied, since disposing may change the name
    try {
        // The queue is filled only by the two `DisposeObject` overloads, so whatever isn't a
        // `Disposable` is a `SceneObject` and the `static_cast` holds.
        if (auto* disposable = dynamic_cast<Disposable*>(&object)) disposable->Dispose();
        else if (next) static_cast<SceneObject&>(object).Destroy();
        else log.Warn("Game object has already been disposed");
    } catch (const std::exception& error) {
        log.Remote("CRITICAL.DisposeDelayedManager.DisposeObjectInternal", "Exception thrown while disposing: ", name,
            ", Exception: ", error);
    }
}

void DisposeDelayedManager::DisposeAllNow() {
    // Only for the log. The loop also disposes objects that are queued while it runs.
    const size_t waiting = mToDispose.size();
    if (waiting == 0) return;
    log.Info("Immediately cleaning up ", waiting, " delayed dispose objects");
    const double start = Clock::Seconds();
    while (!mToDispose.empty()) DisposeNext();
    log.Info("Finished disposing ", waiting, " objects in ", ToLong((Clock::Seconds() - start) * 1000), "ms");
}

void DisposeDelayedManager::SetDisposePoolObject(SceneObject* pool) {
    const Ref<SceneObject> present = pool;
    DebugUtils::Assert(static_cast<bool>(present), "Cannot set pool to a null object");
    if (!present) return;
    mDisposeSceneObjectPool = present;
    for (const Ref<SceneObject>& object : std::exchange(mObjectsPendingMoveToDisposePool, {}))
        if (object) object->SetParent(pool);
}

void DisposeDelayedManager::Dispose() {
    DisposeAllNow();
    Singleton::Dispose();
}

}  // namespace qd
