#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Scene/SceneObject.h"
#include <deque>

namespace qd {

// Base of objects and components that must do something as soon as `DisposeDelayedManager` is asked to dispose them or
// their scene object.
class IReceivesDelayedDisposeEnqueue {
public:
    virtual void OnDelayedDisposeEnqueue() = 0;
protected:
    ~IReceivesDelayedDisposeEnqueue() = default;
};

// Keeps a list of all components on its object and the object's descendants that have an `OnDelayedDisposeEnqueue`,
// which saves a search when the object is disposed.
class CachedDelayedDisposeCallComponent : public DisposeRootZelBehaviour {
    DESCRIBED(CachedDelayedDisposeCallComponent, DisposeRootZelBehaviour)
    FIELD(std::vector<WeakRef<Component>>, ComponentsToCallOnDisposeEnqueue);
    DESCRIBED_END
public:
    // calls `OnDelayedDisposeEnqueue` of all components in the list; later calls do nothing
    void OnDelayedDisposeEnqueue();
private:
    static constexpr Logger log = Log::GetLoggerForClass<CachedDelayedDisposeCallComponent>();
};

// Disposes objects later, usually one every quarter of a second, since disposing many together would delay a frame.
// Scene objects become invisible immediately. Main thread.
class DisposeDelayedManager : public Singleton<DisposeDelayedManager> {
public:
    static constexpr float TIME_BETWEEN_DISPOSE_CALLS = 0.25f;
    static constexpr size_t MIN_DISPOSE_PER_FRAME = 1;
    // If more objects than this are waiting, the surplus is disposed together, and not one by one.
    static constexpr size_t MAX_ITEMS = 50;

    void DisposeObject(Disposable* object);
    void DisposeObject(SceneObject* object);
    void Update(float dt);  // call this once a frame
    void DisposeAllNow();
    void SetDisposePoolObject(SceneObject* pool);  // scene objects become children of `pool` until they are disposed
    void Dispose() override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<DisposeDelayedManager>();
    static void Tell(auto tell);
    bool Enqueue(ZelObject* object);
    void DisposeNext();
    void Park(SceneObject& object);

    std::deque<Ref<ZelObject>> mToDispose;
    std::vector<Ref<SceneObject>> mObjectsPendingMoveToDisposePool;
    float mTimeBeforeDispose = TIME_BETWEEN_DISPOSE_CALLS;
    Ref<SceneObject> mDisposeSceneObjectPool;
};

}  // namespace qd
