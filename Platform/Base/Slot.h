#pragma once
#include "Platform/Base/Object.h"

namespace qd {

// One function that a higher room supplies: `Slot<bool(std::string_view)> IsFeatureEnabled`. Empty until it is set, and
// again once its target is disposed or gone; an empty one answers `R()`. Main thread.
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
    template <class T> void SetObject(T* object) {  // calls return the object itself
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
