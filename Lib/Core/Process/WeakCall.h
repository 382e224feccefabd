#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Value.h"

namespace qd {

// The part of a `WeakCall` that is the same for all result types.
class WeakTarget {
public:
    WeakTarget(ZelObject* target, std::string_view method, std::vector<Value> values);
    bool IsDisposed() const { return !mTarget.Hold() || !mTarget->TakesCalls(); }
    void Process(std::vector<Value> results);
    std::string TextForm() const;
private:
    WeakRef<ZelObject> mTarget;
    std::string mMethod;
    std::vector<Value> mValues;
};

// Calls a method by its name, at most once, without keeping the target alive. If the target has no such method, the
// constructor reports an error. If the values don't fit the method's parameters, `Process` reports an error instead.
template <class... R> class WeakCallWith final : public CallWith<R...> {
public:
    static Ref<CallWith<R...>> Make(ZelObject* target, std::string_view method, std::vector<Value> values = {}) {
        return New<WeakCallWith>(target, method, std::move(values));
    }
    WeakCallWith(ZelObject* target, std::string_view method, std::vector<Value> values)
        : mTarget(target, method, std::move(values)) {}
    void Process(R... results) override { mTarget.Process({Value(results)...}); }
    bool IsCallbackTargetDisposed() const override { return mTarget.IsDisposed(); }
    std::string TextForm() const override { return mTarget.TextForm(); }
private:
    WeakTarget mTarget;
};
using WeakCall = WeakCallWith<>;

}  // namespace qd
