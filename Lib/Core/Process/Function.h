#pragma once
#include "Lib/Core/Process/Casts.h"
#include "Platform/Base/Method.h"

namespace qd {

// A method that takes its arguments as texts. Scripts call methods this way:
// `Function::Make<&CommonLibrary::ShowArrow>()`.
class Function {
public:
    using Arguments = std::span<const std::string_view>;
    template <auto M> static constexpr Function Make() { return Function(&Run<M>); }

    // Converts the texts to the method's parameters and calls the method. Surplus texts are ignored. If a text is
    // missing or can't be converted, this throws an `Error` and doesn't call the method.
    void Invoke(ZelObject& target, Arguments arguments) const { mRun(target, arguments); }
private:
    constexpr explicit Function(void (*run)(ZelObject&, Arguments)) : mRun(run) {}

    template <class P> static std::decay_t<P> Arg(Arguments arguments, size_t i) {
        if (i >= arguments.size()) throw Error("Argument " + ToText(i + 1) + " is missing");
        return Casts::Cast<std::decay_t<P>>(arguments[i]);
    }
    template <auto M> static void Run(ZelObject& target, Arguments arguments) {
        [&]<class... P, size_t... I>(std::tuple<P...>*, std::index_sequence<I...>) {
            // Within braces, C++ evaluates from left to right, so the error is about the first argument that can't be
            // converted.
            std::tuple<std::decay_t<P>...> values{Arg<P>(arguments, I)...};
            (dynamic_cast<ClassOf<M>&>(target).*M)(std::get<I>(values)...);
        }(static_cast<ParametersOf<M>*>(nullptr), std::make_index_sequence<std::tuple_size_v<ParametersOf<M>>>());
    }
    void (*mRun)(ZelObject& target, Arguments arguments);
};

}  // namespace qd
