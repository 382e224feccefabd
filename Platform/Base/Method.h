// What the compiler knows about a method: its class, its parameters and its name.
#pragma once
#include <string>
#include <string_view>
#include <tuple>
#include <typeinfo>

namespace qd {

class ZelObject;

template <class Method> struct MethodTraits;
template <class C, class R, class... P, bool N> struct MethodTraits<R (C::*)(P...) noexcept(N)> {
    using Class = C;
    using Parameters = std::tuple<P...>;
};
template <class C, class R, class... P, bool N>
struct MethodTraits<R (C::*)(P...) const noexcept(N)> : MethodTraits<R (C::*)(P...)> {};
template <class R, class... P, bool N>  // a function without an object
struct MethodTraits<R (*)(P...) noexcept(N)> : MethodTraits<R (ZelObject::*)(P...)> {};

template <auto M> using ClassOf = typename MethodTraits<decltype(M)>::Class;
template <auto M> using ParametersOf = typename MethodTraits<decltype(M)>::Parameters;

// `text` is such as "... [with auto M = &qd::Type::Name; ...".
constexpr std::string_view MethodNameIn(std::string_view text) {
    text = text.substr(text.find("M = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    text = text.substr(text.rfind(':') + 1);
    return text.substr(0, text.find_first_of("()"));
}
template <auto M> constexpr std::string_view MethodName() {
    constexpr std::string_view name = MethodNameIn(__PRETTY_FUNCTION__);
    return name;
}

constexpr std::string_view TypeNameIn(std::string_view text) {  // `text` is such as "... [with T = qd::Type; ..."
    text = text.substr(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    for (std::string_view room : {"qd::", "{anonymous}::"})
        if (text.starts_with(room)) text.remove_prefix(room.size());
    return text;
}
template <class T> constexpr std::string_view TypeName() {
    constexpr std::string_view name = TypeNameIn(__PRETTY_FUNCTION__);
    return name;
}

// The name of an object's own class, for reports.
std::string TypeName(const std::type_info& type);

}  // namespace qd
