#pragma once
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Utils/NumberText.h"

namespace qd::Casts {

bool BoolFromText(std::string_view text);
Vector2 VectorFromText(std::string_view text);
int64_t EnumFromText(std::string_view text, int first, std::span<const std::string_view> names);

// Converts a text from a server or script: to a text, a number, a bool ("True" in any case), an enumerator by its name
// ("A,B" for both) or number, a colour ("FF8000") or a place ("1.5,2"). Throws an `Error` for anything else.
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
