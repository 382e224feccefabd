// JSON objects that keep the order of their keys. Compiling this takes long: include it in source files, and
// `JsonForward.h` in headers.
#pragma once
#include "Platform/Base/JsonForward.h"
#include <nlohmann/json.hpp>

namespace qd {

class Value;

// Returns false if the text isn't JSON, or if it is nested deeper than 200 levels. `problem` then says what is wrong,
// and where. Comments in the text are allowed.
[[nodiscard]] bool ParseJson(std::string_view text, Json& json, std::string* problem = nullptr);
// Returns the number of the line on which `value` begins. `document` was parsed from `text` and contains `value`.
int LineOf(const Json& value, const Json& document, std::string_view text);
// Writes JSON on one line. Bytes that aren't valid UTF-8 become U+FFFD.
std::string WriteJson(const Json& json);
// JSON objects become a `ValueMap`, arrays a `ValueList`.
Value ToValue(const Json& json);
Json ToJson(const Value& value);

}  // namespace qd
