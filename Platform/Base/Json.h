// JSON whose objects keep the order of their keys. Heavy: include it in sources, and `JsonForward.h` in headers.
#pragma once
#include "Platform/Base/JsonForward.h"
#include <nlohmann/json.hpp>

namespace qd {

class Value;

// False for what isn't JSON or nests deeper than 200; `problem` then says where and why. Comments are allowed.
[[nodiscard]] bool ParseJson(std::string_view text, Json& json, std::string* problem = nullptr);
// The line of a value in the text that `document` was parsed from.
int LineOf(const Json& value, const Json& document, std::string_view text);
// Writes it on one line. Bytes that aren't UTF-8 become U+FFFD.
std::string WriteJson(const Json& json);
// Maps and lists become `ValueMap` and `ValueList`.
Value ToValue(const Json& json);
Json ToJson(const Value& value);

}  // namespace qd
