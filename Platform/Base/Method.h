// Finds a method's class, its parameters and its name at compile time.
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
template <class R, class... P, bool N>
struct MethodTraits<R (*)(P...) noexcept(N)> : MethodTraits<R (ZelObject::*)(P...)> {};

template <auto M> using ClassOf = typename MethodTraits<decltype(M)>::Class;
template <auto M> using ParametersOf = typename MethodTraits<decltype(M)>::Parameters;

// `text` looks like "... [with auto M = &qd::Type::Name; ...".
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

constexpr std::string_view TypeNameIn(std::string_view text) {  // `text` looks like "... [with T = qd::Type; ..."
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

std::string TypeName(const std::type_info& type);

}  // namespace qd
