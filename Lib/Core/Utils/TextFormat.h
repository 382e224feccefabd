// The formats of interface texts: "[fleet.time:t]" shows a number of seconds as "1h 05m 00s".
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace qd::StringUtil {

// Applies the letters of the format one after another; letters without a meaning are skipped. Some throw an `Error`
// when the text isn't a number or the format is broken, so callers have to catch. Main thread.
std::string ProcessTextFormat(std::string_view text, std::string_view format);
void AppendTextFormat(std::string& builder, std::string_view text, std::string_view format);

// What a format shows in place of a missing value: "0" for "LE=0", none without an "E".
std::optional<std::string_view> ExtractDefaultValue(std::string_view format);

}  // namespace qd::StringUtil
