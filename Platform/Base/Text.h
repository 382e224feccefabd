// Converts values to text, and text to values. The system's language settings have no effect.
#pragma once
#include "Platform/Base/EnumNames.h"
#include "Platform/Base/Object.h"
#include <algorithm>
#include <charconv>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

// `AppendText(text, value)` appends a value as text. It allocates no memory if `text` has room enough. A bool becomes
// "True" or "False", an enumerator its name, and a null object nothing. A float gets up to 7 digits, a double up to 15.
inline void AppendText(std::string& text, std::string_view value) { text += value; }
inline void AppendText(std::string& text, const std::string& value) { text += value; }
inline void AppendText(std::string& text, const char* value) {
    if (value) text += value;
}
inline void AppendText(std::string& text, char value) { text += value; }
void AppendText(std::string& text, float value);
void AppendText(std::string& text, double value);
template <std::same_as<bool> B> void AppendText(std::string& text, B value) { text += value ? "True" : "False"; }
template <std::integral I>
    requires(!std::same_as<I, bool> && !std::same_as<I, char>)
void AppendText(std::string& text, I value) {
    char digits[24];
    text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}
template <class E>
    requires std::is_enum_v<E>
void AppendText(std::string& text, E value) {
    std::string_view name = EnumName(value);
    if (name.empty()) AppendText(text, static_cast<int64_t>(value));
    else text += name;
}
void AppendText(std::string& text, const ZelObject* object);
template <class T> void AppendText(std::string& text, const Ref<T>& object) {
    if (object.Header()) AppendText(text, object.Header()->Object());
}
template <class T> void AppendText(std::string& text, const WeakRef<T>& object) { AppendText(text, object.Hold()); }
template <class T>
concept HasText = requires(std::string& text, const T& value) { AppendText(text, value); };

template <class T> std::string ToText(const T& value) {
    std::string text;
    if constexpr (HasText<T>) AppendText(text, value);
    else text = TypeName<T>();
    return text;
}

// With this, hash tables with `std::string` keys can be searched for a `std::string_view` without a copy.
struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};

// Replaces "{0}", "{1}" and so on in a pattern such as "{0} of {1}". Placeholders without a value stay as they are. The
// pattern may come from an untrusted source.
std::string FillPlaceholders(std::string_view pattern, std::span<const std::string_view> values);
template <class... T> std::string FillPlaceholders(std::string_view pattern, const T&... values) {
    const std::string texts[] = {ToText(values)..., {}};
    std::string_view views[sizeof...(T) + 1];
    std::copy(std::begin(texts), std::end(texts), views);
    return FillPlaceholders(pattern, std::span<const std::string_view>(views, sizeof...(T)));
}

// Writes the parts between the separators to `pieces`, including empty ones. Returns how many parts there are, which
// may be more than fit into `pieces`.
size_t Split(std::string_view text, char separator, std::span<std::string_view> pieces);
std::vector<std::string_view> Split(std::string_view text, char separator);

// Convert a whole text to a value. They return false if it isn't such a value. "nan", "inf" and numbers that are too
// large aren't accepted.
[[nodiscard]] inline bool FromText(std::string_view text, std::string_view& value) {
    value = text;
    return true;
}
[[nodiscard]] inline bool FromText(std::string_view text, std::string& value) {
    value = text;
    return true;
}
// accepts "true" and "false" in any letter case, "1" and "0"
[[nodiscard]] bool FromText(std::string_view text, bool& value);
[[nodiscard]] bool FromText(std::string_view text, float& value);
[[nodiscard]] bool FromText(std::string_view text, double& value);
template <std::integral I>
    requires(!std::same_as<I, bool>)
[[nodiscard]] bool FromText(std::string_view text, I& value) {
    I read;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    value = read;
    return true;
}
template <class E>
    requires std::is_enum_v<E>
[[nodiscard]] bool FromText(std::string_view text, E& value) {
    if (EnumValue(text, value)) return true;
    std::underlying_type_t<E> number;
    if (!FromText(text, number)) return false;
    value = static_cast<E>(number);
    return true;
}

// These functions ignore the case of the letters A to Z only. Use them for names in code and content, not for texts
// that players read.
size_t FindIgnoringCase(std::string_view text, std::string_view part);  // npos if `part` isn't there
inline bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    return a.size() == b.size() && FindIgnoringCase(a, b) == 0;
}

// Whether `a` comes before `b` in a sorted list. Digits count as numbers, so "Row 9" is before "Row 10".
bool IsNameBefore(std::string_view a, std::string_view b);

// Convert real numbers to whole ones. NaN becomes 0, and a number out of range the nearest possible one.
int ToInt(double value);
int64_t ToLong(double value);

// ---- UTF-8 ----

size_t Utf16Length(std::string_view text);  // in UTF-16 units, in which other systems count characters
// returns the first `units` UTF-16 units, without cutting a character in half
std::string_view Utf16Prefix(std::string_view text, size_t units);
bool IsUtf8(std::string_view text);
char32_t NextLongCharacter(std::string_view& rest);
inline char32_t NextCharacter(std::string_view& rest) {  // returns U+FFFD for invalid bytes; `rest` mustn't be empty
    const auto first = static_cast<unsigned char>(rest.front());
    if (first >= 0x80) return NextLongCharacter(rest);
    rest.remove_prefix(1);
    return first;
}
void AppendCharacter(std::string& text, char32_t character);

}  // namespace qd
