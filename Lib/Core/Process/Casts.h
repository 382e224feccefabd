#pragma once
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Utils/NumberText.h"

namespace qd::Casts {

bool BoolFromText(std::string_view text);
Vector2 VectorFromText(std::string_view text);
int64_t EnumFromText(std::string_view text, int first, std::span<const std::string_view> names);

// Converts a text that comes from a server or a script. `T` can be:
// - a text or a number
// - a bool: "True", in upper or lower case
// - an enumeration: the name of a value, several names ("A,B"), or its number
// - a colour: "FF8000"
// - a position: "1.5,2"
// Throws an `Error` if the text doesn't fit.
template <class T> T Cast(std::string_view text) {
    if constexpr (std::same_as<T, bool>) return BoolFromText(text);
    else if constexpr (std::is_arithmetic_v<T>) return NumberOf<T>(text);
    else if constexpr (std::same_as<T, Color32>) return Color32Utils::ToColor32(text);
    else if constexpr (std::same_as<T, Color>) return Color32Utils::ToColor(Color32Utils::ToColor32(text));
    else if constexpr (std::same_as<T, Vector2>) return VectorFromText(text);
    else if constexpr (std::is_enum_v<T>) {
        using Number = std::underlying_type_t<T>;
        const int64_t value = EnumFromText(text, EnumRange<T>::FIRST, ENUM_NAMES<T>);
        if (!std::in_range<Number>(value)) throw Error("\"" + std::string(text) + "\" is out of range");
        return static_cast<T>(value);
    } else {
        static_assert(std::constructible_from<T, std::string_view>, "no text says a value of this type");
        return T(text);
    }
}

}  // namespace qd::Casts
