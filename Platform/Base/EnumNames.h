// The names of enumerators, from the compiler: "FAST" for Speed::FAST.
#pragma once
#include <array>
#include <string_view>
#include <type_traits>
#include <utility>

namespace qd {

// Values outside of this range have no name; an enumeration with larger ones specialises it.
template <class E> struct EnumRange { static constexpr int FIRST = -1, LAST = 126; };

template <auto VALUE> constexpr std::string_view EnumeratorName() {
    std::string_view text = __PRETTY_FUNCTION__;        // "... [with auto VALUE = qd::Speed::FAST; ...", or "(qd::Speed)7"
    text = text.substr(text.find("VALUE = ") + 8);
    text = text.substr(0, text.find_first_of(";]"));
    return text.starts_with('(') ? std::string_view() : text.substr(text.rfind(':') + 1);
}
template <class E> inline constexpr auto ENUM_NAMES = []<int... I>(std::integer_sequence<int, I...>) {
    return std::array{EnumeratorName<static_cast<E>(EnumRange<E>::FIRST + I)>()...};
}(std::make_integer_sequence<int, EnumRange<E>::LAST - EnumRange<E>::FIRST + 1>());

template <class E> constexpr std::string_view EnumName(E value) {
    auto index = static_cast<int64_t>(value) - EnumRange<E>::FIRST;
    return index >= 0 && index < static_cast<int64_t>(ENUM_NAMES<E>.size()) ? ENUM_NAMES<E>[static_cast<size_t>(index)] : std::string_view();
}
template <class E> constexpr bool EnumValue(std::string_view name, E& value) {
    for (size_t i = 0; i < ENUM_NAMES<E>.size(); ++i)
        if (!name.empty() && ENUM_NAMES<E>[i] == name) return value = static_cast<E>(static_cast<int>(i) + EnumRange<E>::FIRST), true;
    return false;
}

}  // namespace qd
