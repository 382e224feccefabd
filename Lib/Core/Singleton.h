#pragma once
#include "Platform/Base/Disposable.h"
#include <mutex>

namespace qd {

void LogSingletonRecreated(std::string_view type);

// Base class for managers of which there is one object: `class Scheduler : public Singleton<Scheduler>`. The first call
// of `Inst` creates the object, on any thread, so the constructor must not call `Inst`.
template <class T> class Singleton : public Disposable {
public:
    static T& Inst() {
        T* instance = sInstance.load(std::memory_order_acquire);
        return instance ? *instance : *Create();
    }
    // Called at the end of a game session: disposes the object and creates a new one. Other threads may still use the
    // old object, which is deleted at the next call. Main thread.
    static void RecreateSingleton() {
        Inst().Dispose();
        LogSingletonRecreated(TypeName<T>());
        Keep(New<T>());
    }
private:
    static T* Create() {
        std::lock_guard lock(sCreating);
        if (!sInstance) Keep(New<T>());
        return sInstance;
    }
    static void Keep(Ref<T> made) {
        // never deleted, since destructors of static objects may still use it
        static auto* const kept = new std::pair<Ref<T>, Ref<T>>;
        kept->second = std::exchange(kept->first, std::move(made));
        sInstance.store(kept->first.Get(), std::memory_order_release);
    }
    inline static constinit std::atomic<T*> sInstance = nullptr;
    inline static std::mutex sCreating;
};

}  // namespace qd
