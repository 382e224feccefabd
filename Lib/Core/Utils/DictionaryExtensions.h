// Functions for maps whose values have different types, such as configuration files and JSON objects.
#pragma once
#include "Lib/Core/Process/Casts.h"
#include "Platform/Base/Value.h"
#include <cmath>

namespace qd {

// Converts a value to `T`:
// - a number to a bool, a text, or another type of number that can hold it (halves round to the even number)
// - a text to the number or bool that it contains
// - an object to a `Ref` of its class
// - a missing value to an empty text or a null `Ref`
// Throws an `Error` for anything else.
template <class T> T ConvertTo(const Value& value) {
    if constexpr (!std::is_arithmetic_v<T> && !std::same_as<T, std::string>) {
        T object;
        if (value.IsNone() || value.Read(object)) return object;
    } else if (!value.IsNone() && value.GetKind() != Value::Kind::OBJECT) {
        return std::visit(
            []<class V>(const V& held) -> T {
                if constexpr (std::same_as<T, V>) return held;
                else if constexpr (std::same_as<T, std::string>) return ToText(held);
                else if constexpr (std::same_as<V, std::string>) return Casts::Cast<T>(held);
                else if constexpr (!std::is_arithmetic_v<V>) return T();
                else if constexpr (std::same_as<T, bool>) return held != 0;
                else if constexpr (std::floating_point<T> || std::same_as<V, bool>) return static_cast<T>(held);
                else {
                    const auto whole = std::floating_point<V> ? ToLong(std::nearbyint(held))
                                                              : static_cast<int64_t>(held);
                    const bool fits = std::in_range<T>(whole)
                        && (std::integral<V> || std::abs(static_cast<double>(held)) < 0x1p63);
                    if (!fits) throw Error(ToText(held) + " is out of range");
                    return static_cast<T>(whole);
                }
            },
            value.Held());
    } else if constexpr (std::same_as<T, std::string>) {
        if (value.IsNone()) return {};
    }
    throw Error("Expected " + std::string(TypeName<T>()) + ", got \"" + ToText(value) + "\"");
}

namespace DictionaryExtensions {
inline Value GetValueOrElse(const ValueMap& map, std::string_view key, Value orElse) {
    const Value* value = map.Find(key);
    return value ? *value : std::move(orElse);
}
// Returns `orElse` if the key is missing. Throws an `Error` if the value has another type.
template <class T> T GetAsTypeOrElse(const ValueMap& map, std::string_view key, T orElse) {
    const Value* value = map.Find(key);
    return value ? ConvertTo<T>(*value) : std::move(orElse);
}
template <class T> [[nodiscard]] bool TryGetAsType(const ValueMap& map, std::string_view key, T& value) {
    const Value* found = map.Find(key);
    const bool isThere = found && !found->IsNone();
    value = isThere ? ConvertTo<T>(*found) : T();
    return isThere;
}

// called if both maps have the key; returns the value to keep
using MergeCollidingKeysDelegate =
    std::function<Value(std::string_view key, const Value& sourceValue, const Value& targetValue)>;
void MergeInto(const ValueMap& source, ValueMap& target, const MergeCollidingKeysDelegate& onMergeCollision);
std::string PrintAsString(const ValueMap& map);  // such as "a=1, b=2, "
}  // namespace DictionaryExtensions

namespace ArrayUtils {
template <class T> std::vector<T> Join(std::vector<T> first, const std::same_as<std::vector<T>> auto&... more) {
    (first.insert(first.end(), more.begin(), more.end()), ...);
    return first;
}
enum class Modifier { BEFORE, BEHIND };
// Returns all entries, and then each entry again with each modifier: "a" and the modifier "x" give "a" and "ax".
std::vector<std::string> CopyAndAppendToArrayEntries(
    std::span<const std::string> startingArray, std::span<const std::string> modifiers, Modifier place);
}  // namespace ArrayUtils

}  // namespace qd
