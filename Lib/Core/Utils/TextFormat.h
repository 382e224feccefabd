// Formats of numbers and texts in the interface: "[fleet.time:t]" shows a number of seconds as "1h 05m 00s".
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace qd::StringUtil {

// Applies the letters of the format one after another, and skips unknown letters. Some letters throw an `Error` if the
// text isn't a number, or if their arguments are invalid. Main thread.
std::string ProcessTextFormat(std::string_view text, std::string_view format);
void AppendTextFormat(std::string& builder, std::string_view text, std::string_view format);

// A format can contain a text for missing values, after the letter "E". Returns this text, if there is one.
std::optional<std::string_view> ExtractDefaultValue(std::string_view format);

}  // namespace qd::StringUtil
