#pragma once
#include "Platform/Base/Object.h"
#include <vector>

namespace qd {

// An object with `Dispose`, which releases everything that the object holds. It stays valid memory after that. An
// object can dispose itself or its owner inside its own methods, since it is only deleted at the end of the frame.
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

// Disposes an object and clears the variable. The variable is cleared first, so that callbacks during `Dispose` find it
// empty.
template <class T> void SafeDispose(Ref<T>& held) {
    if (Ref<T> object = std::exchange(held, nullptr)) object->Dispose();
}
// For lists and other containers of `Ref`.
template <class List>
    requires requires(List list) { list.begin()->GetObjectHeader; } || requires(List list) { list.begin()->Get(); }
void SafeDispose(List& held) {
    for (auto& object : std::exchange(held, {})) SafeDispose(object);
}

}  // namespace qd
