#pragma once
#include "Platform/Base/Object.h"

namespace qd {

// Lets code call a function of a folder that it may not include, such as `Slot<bool(std::string_view)>
// IsFeatureEnabled`. The other folder sets the function. A slot is empty before that, and after its object was disposed
// or deleted. Calling an empty slot returns `R()`. Main thread only.
template <class Signature> class Slot;
template <class R, class... A> class Slot<R(A...)> {
public:
    template <auto M> void Set(ClassOf<M>* target) {
        mCount = WeakCount(HeaderOf(target));
        mTarget = target;
        mCall = [](void* object, A... values) -> R {
            return (static_cast<ClassOf<M>*>(object)->*M)(std::forward<A>(values)...);
        };
    }
    template <auto F> void SetFunction() {  // a function without an object
        mCount = {};
        mCall = [](void*, A... values) -> R { return F(std::forward<A>(values)...); };
    }
    template <class T> void SetObject(T* object) {  // a call then returns the object itself
        mCount = WeakCount(HeaderOf(object));
        mTarget = object;
        mCall = [](void* target, A...) -> R { return static_cast<T*>(target); };
    }
    void Clear() { mCall = nullptr; }
    explicit operator bool() const { return mCall && (!mCount.Header() || mCount.Header()->TakesCalls()); }
    R operator()(A... values) const { return *this ? mCall(mTarget, std::forward<A>(values)...) : R(); }
private:
    WeakCount mCount;
    void* mTarget = nullptr;
    R (*mCall)(void* target, A... values) = nullptr;
};

}  // namespace qd
