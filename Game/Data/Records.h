// Functions that read values from the JSON files with the game's definitions. Slow to compile: include this file in
// sources, not in headers.
#pragma once
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Json.h"

namespace qd {

struct BadRecord : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Converts a number, a flag or a text to text. Flags give "True" and "False".
std::string TextOf(const Json& value);
// The text at a key, without blanks around it. Without `orElse`, a missing key throws.
std::string TextAt(const Json& record, std::string_view key);
std::string TextAt(const Json& record, std::string_view key, std::string_view orElse);
int IntAt(const Json& record, std::string_view key, int orElse);  // throws when the value isn't a whole number

inline std::string Definition(std::string_view id) { return std::string(">!/objects.").append(id); }

}  // namespace qd
