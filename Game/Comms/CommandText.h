// The servers' commands are short texts: words between blanks, values between commas. Nothing is quoted or escaped.
#pragma once
#include "Platform/Base/Text.h"

namespace qd {

// Adds the values with the separator between them; flags are the digits 1 and 0.
template <class First, class... T> void AppendJoined(std::string& text, char separator, const First& first, const T&... rest) {
    if constexpr (std::same_as<First, bool>) text += first ? '1' : '0';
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
