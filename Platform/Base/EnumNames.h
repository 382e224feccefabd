// Returns the names of enumerators, such as "FAST" for Speed::FAST. The compiler supplies them.
#pragma once
#include <array>
#include <string_view>
#include <type_traits>
#include <utility>

namespace qd {

// Only values in this range have names. An enumeration with larger values needs a specialisation.
template <class E> struct EnumRange {
    static constexpr int FIRST = -1, LAST = 126;
};

// Returns the compiler's text with all enumerators, such as "... VALUES = {qd::Speed::SLOW, (qd::Speed)7, ...". With a
// separate function for each enumerator, compiling would take ten times as long.
template <auto... VALUES> constexpr std::string_view EnumeratorList() {
    const std::string_view text = __PRETTY_FUNCTION__;
    return text.substr(text.find("VALUES = ") + 10);
}
template <auto... VALUES> constexpr auto EnumeratorNames() {
    std::array<std::string_view, sizeof...(VALUES)> names;
    const std::string_view text = EnumeratorList<VALUES...>();
    const char* at = text.data();
    for (std::string_view& name : names) {
        const char* from = at;
        const bool isNamed = *at != '(';
        // A class name can contain brackets with template parameters. Commas inside of them don't end the enumerator.
        for (int depth = 0; depth > 0 || (*at != ',' && *at != '}' && *at != '>'); ++at) {
            if (*at == '<' || *at == '{') ++depth;
            else if (*at == '>' || *at == '}') --depth;
            else if (*at == ':') from = at + 1;
        }
        if (isNamed) name = std::string_view(from, static_cast<size_t>(at - from));
        at += 2;
    }
    return names;
}
template <class E> inline constexpr auto ENUM_NAMES = []<int... I>(std::integer_sequence<int, I...>) {
    return EnumeratorNames<static_cast<E>(EnumRange<E>::FIRST + I)...>();
}(std::make_integer_sequence<int, EnumRange<E>::LAST - EnumRange<E>::FIRST + 1>());

template <class E> constexpr std::string_view EnumName(E value) {
    auto index = static_cast<int64_t>(value) - EnumRange<E>::FIRST;
    return index >= 0 && index < static_cast<int64_t>(ENUM_NAMES<E>.size()) ? ENUM_NAMES<E>[static_cast<size_t>(index)]
                                                                            : std::string_view();
}
template <class E> constexpr bool EnumValue(std::string_view name, E& value) {
    for (size_t i = 0; i < ENUM_NAMES<E>.size(); ++i)
        if (!name.empty() && ENUM_NAMES<E>[i] == name)
            return value = static_cast<E>(static_cast<int>(i) + EnumRange<E>::FIRST), true;
    return false;
}

}  // namespace qd
