// The servers' commands are short texts: words separated by blanks, and values separated by commas. Nothing is quoted
// or escaped.
#pragma once
#include "Platform/Base/Text.h"

namespace qd {

// `AppendCleaned` appends a text that came from outside the code, such as a player's input. It removes characters that
// would end the command or split the text into two values. A text in the `LAST` place may contain the separator, since
// no value follows it.
enum class Place { WITHIN, LAST };
void AppendCleaned(std::string& text, std::string_view value, char separator, Place place);

// Appends the values with the separator between them. Flags become the digits 1 and 0.
template <class First, class... T> void AppendJoined(
    std::string& text, char separator, const First& first, const T&... rest) {
    constexpr bool IS_OURS = std::is_array_v<First>;  // a literal in the code, which needs no cleaning
    if constexpr (std::same_as<First, bool>) text += first ? '1' : '0';
    else if constexpr (!IS_OURS && std::convertible_to<const First&, std::string_view>)
        AppendCleaned(text, first, separator, sizeof...(T) > 0 ? Place::WITHIN : Place::LAST);
    else AppendText(text, first);
    if constexpr (sizeof...(T) > 0) AppendJoined(text += separator, separator, rest...);
}
template <class... T> std::string Joined(char separator, const T&... values) {
    std::string text;
    AppendJoined(text, separator, values...);
    return text;
}
template <class... T> std::string Words(const T&... values) { return Joined(' ', values...); }

}  // namespace qd
