#pragma once
#include "Platform/Base/Object.h"
#include <vector>

namespace qd {

// An object with a function `Dispose` that releases everything the object holds. The object itself is only deleted at
// the end of a frame, so it can dispose itself or its owner in its own methods.
class Disposable : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    virtual bool IsDisposed() const { return mDisposed.load(std::memory_order_relaxed); }
    virtual void Dispose() {  // may be called twice
        mDisposed.store(true, std::memory_order_relaxed);
        GetObjectHeader()->EndCalls();
    }

    static bool IsAlive(const Disposable* object) { return object && !object->IsDisposed(); }
    static bool IsNullOrDisposed(const Disposable* object) { return !IsAlive(object); }
private:
    std::atomic<bool> mDisposed = false;
};

// Disposes an object and clears the variable. The variable is cleared first, so that it is empty for code that runs
// during `Dispose`.
template <class T> void SafeDispose(Ref<T>& held) {
    if (Ref<T> object = std::exchange(held, nullptr)) object->Dispose();
}
template <class List>
    requires requires(List list) { list.begin()->GetObjectHeader; } || requires(List list) { list.begin()->Get(); }
void SafeDispose(List& held) {
    for (auto& object : std::exchange(held, {})) SafeDispose(object);
}

}  // namespace qd
