#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Scene/SceneObject.h"
#include <deque>

namespace qd {

// For objects and components that do something when they, or the scene object of the component, are queued for
// disposal.
class IReceivesDelayedDisposeEnqueue {
public:
    virtual void OnDelayedDisposeEnqueue() = 0;
protected:
    ~IReceivesDelayedDisposeEnqueue() = default;
};

// Lists the components of its hierarchy that have an `OnDelayedDisposeEnqueue`, so that no search is needed later.
class CachedDelayedDisposeCallComponent : public DisposeRootZelBehaviour {
    DESCRIBED(CachedDelayedDisposeCallComponent, DisposeRootZelBehaviour)
    FIELD(std::vector<WeakRef<Component>>, ComponentsToCallOnDisposeEnqueue);
    DESCRIBED_END
public:
    void OnDelayedDisposeEnqueue();  // calls that method of the listed components, only once
private:
    static constexpr Logger log = Log::GetLoggerForClass<CachedDelayedDisposeCallComponent>();
};

// Disposes objects that are no longer needed, a few in each frame, since many in one frame would stall it. A scene
// object vanishes at once. Main thread.
class DisposeDelayedManager : public Singleton<DisposeDelayedManager> {
public:
    static constexpr float TIME_BETWEEN_DISPOSE_CALLS = 0.25f;
    static constexpr size_t MIN_DISPOSE_PER_FRAME = 1;
    // when more objects than this wait, the surplus is disposed at the next call
    static constexpr size_t MAX_ITEMS = 50;

    void DisposeObject(Disposable* object);
    void DisposeObject(SceneObject* object);
    void Update(float dt);  // once a frame
    void DisposeAllNow();
    void SetDisposePoolObject(SceneObject* pool);  // scene objects that wait for their disposal are put below `pool`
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
