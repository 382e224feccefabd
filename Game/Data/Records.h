// Reading the records of definition documents. Slow to compile: include it in sources, not in headers.
#pragma once
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Json.h"

namespace qd {

struct BadRecord : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A plain value as text; flags are "True" and "False".
std::string TextOf(const Json& value);
// The text under a key, without blanks around it. The first form throws when it is missing.
std::string TextAt(const Json& record, std::string_view key);
std::string TextAt(const Json& record, std::string_view key, std::string_view orElse);
int IntAt(const Json& record, std::string_view key, int orElse);  // throws when the value isn't a whole number

inline std::string Definition(std::string_view id) { return std::string(">!/objects.").append(id); }

}  // namespace qd
