// JSON whose objects keep the order of their keys. Heavy: include it in sources, and `JsonForward.h` in headers.
#pragma once
#include "Platform/Base/JsonForward.h"
#include <nlohmann/json.hpp>

namespace qd {

class Value;

// Returns false if the text isn't JSON or is nested deeper than 200 levels; `problem` then says where and why. Comments
// are allowed.
[[nodiscard]] bool ParseJson(std::string_view text, Json& json, std::string* problem = nullptr);
// Returns the line of a value in the text from which `document` was parsed.
int LineOf(const Json& value, const Json& document, std::string_view text);
// Writes JSON on one line. Bytes that aren't valid UTF-8 become U+FFFD.
std::string WriteJson(const Json& json);
// Maps and lists become `ValueMap` and `ValueList`.
Value ToValue(const Json& json);
Json ToJson(const Value& value);

}  // namespace qd
