#pragma once
#include "Platform/Base/Disposable.h"
#include <mutex>

namespace qd {

void LogSingletonRecreated(std::string_view type);

// The one object of a manager class, `class Scheduler : public Singleton<Scheduler>`. The first call of `Inst` makes
// it, from any thread. Its constructor must not call `Inst`.
template <class T> class Singleton : public Disposable {
public:
    static T& Inst() {
        T* instance = sInstance.load(std::memory_order_acquire);
        return instance ? *instance : *Create();
    }
    // At the end of a session: disposes the present object and makes another one. Main thread; other threads may still
    // use the disposed object until the next call.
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
        // never deleted: destructors of statics may still use it
        static auto* const kept = new std::pair<Ref<T>, Ref<T>>;
        kept->second = std::exchange(kept->first, std::move(made));
        sInstance.store(kept->first.Get(), std::memory_order_release);
    }
    inline static constinit std::atomic<T*> sInstance = nullptr;
    inline static std::mutex sCreating;
};

}  // namespace qd
