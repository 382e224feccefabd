#pragma once
#include "Platform/Base/Text.h"

namespace qd {

// How a call stores a parameter: text as a copy, objects as `Ref`, other values as they are.
template <class P> struct StoredArgument {
    using Type = std::decay_t<P>;
};
template <> struct StoredArgument<std::string_view> {
    using Type = std::string;
};
template <class T>
    requires std::is_class_v<T>
struct StoredArgument<T*> {
    using Type = Ref<T>;
};
template <class T>
    requires std::derived_from<T, ZelObject>
struct StoredArgument<T&> {
    using Type = Ref<T>;
};

template <class P> const auto& Give(const auto& kept) { return kept; }
template <class P, class T>
    requires std::is_pointer_v<P>
P Give(const Ref<T>& kept) {
    return kept.Get();
}
template <class P, class T>
    requires std::same_as<P, T&>
P Give(const Ref<T>& kept) {
    return *kept;
}

// A call that is made later, such as when a download is complete. `Make` stores a method, its object, and values for
// the method's last parameters. `Process` gets the values for the first parameters, and calls the method. The call
// keeps the object alive, but does nothing if the object is disposed.
template <class... R> class CallWith : public ZelObject {
public:
    // The method may remove the last `Ref` to the call, so the call is only deleted at the end of the frame.
    static constexpr bool ENDS_WITH_FRAME = true;

    // `target` is null for a function without an object.
    template <auto M, class... V> static Ref<CallWith> Make(ClassOf<M>* target, V&&... values);
    static const Ref<CallWith>& EmptyCall();

    virtual void Process(R... results) = 0;
    virtual bool IsCallbackTargetDisposed() const = 0;
    // such as "ScorePanel:SetTotal(7)", with "?" for each value that isn't known yet
    std::string TextForm() const override = 0;
private:
    static void DoNothing(R...) {}
};
using Call = CallWith<>;

std::string CallText(const std::string& target, std::string_view method, size_t results, std::string_view values);

template <auto M, class Results, class Bound> class BoundCall;
template <auto M, class... R, class... P>
class BoundCall<M, std::tuple<R...>, std::tuple<P...>> final : public CallWith<R...> {
    static constexpr auto CALLED = M;  // g++ 12 reports an error if a lambda uses a private method through `M`
    static constexpr bool HAS_TARGET = std::is_member_function_pointer_v<decltype(M)>;
public:
    template <class... V> explicit BoundCall(ClassOf<M>* target, V&&... values)
        : mTarget(target), mValues(std::forward<V>(values)...) {
        if (HAS_TARGET && !target) ThrowEmpty<ClassOf<M>>();
    }
    void Process(R... results) override {
        if (IsCallbackTargetDisposed()) return;
        std::apply(
            [&](const auto&... kept) {
                if constexpr (HAS_TARGET) ((*mTarget).*CALLED)(results..., Give<P>(kept)...);
                else CALLED(results..., Give<P>(kept)...);
            },
            mValues);
    }
    bool IsCallbackTargetDisposed() const override { return HAS_TARGET && !mTarget.Header()->TakesCalls(); }
    std::string TextForm() const override {
        std::string values;
        std::apply(
            [&](const auto&... kept) { ((AppendText(values, ','), AppendText(values, ToText(kept))), ...); }, mValues);
        return CallText(HAS_TARGET ? ToText(mTarget) : "null", MethodName<M>(), sizeof...(R), values);
    }
private:
    Ref<ClassOf<M>> mTarget;
    std::tuple<typename StoredArgument<P>::Type...> mValues;
};

template <class... R> template <auto M, class... V>
Ref<CallWith<R...>> CallWith<R...>::Make(ClassOf<M>* target, V&&... values) {
    static_assert(std::tuple_size_v<ParametersOf<M>> == sizeof...(R) + sizeof...(V),
        "results and bound values must fill the parameters");
    return [&]<size_t... I>(std::index_sequence<I...>) {
        using Bound = std::tuple<std::tuple_element_t<sizeof...(R) + I, ParametersOf<M>>...>;
        return New<BoundCall<M, std::tuple<R...>, Bound>>(target, std::forward<V>(values)...);
    }(std::index_sequence_for<V...>());
}

template <class... R> const Ref<CallWith<R...>>& CallWith<R...>::EmptyCall() {
    static const Ref<CallWith> empty = Make<&CallWith::DoNothing>(nullptr);
    return empty;
}

}  // namespace qd
