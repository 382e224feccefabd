#pragma once
#include "Platform/Base/Object.h"

namespace qd {

// A function that another part of the program supplies, such as `Slot<bool(std::string_view)> IsFeatureEnabled`. It
// lets code use folders whose headers it may not include. Calling an empty slot returns `R()`. A slot becomes empty
// when the function's object is disposed or deleted. Main thread only.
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
    template <auto F> void SetFunction() {
        mCount = {};
        mCall = [](void*, A... values) -> R { return F(std::forward<A>(values)...); };
    }
    template <class T> void SetObject(T* object) {  // for a slot whose calls return `object`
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
