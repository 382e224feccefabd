#pragma once
#include <string_view>

namespace qd {

// Similar names such as "Long Night 1" and "Long Night 2" often differ only at their end. When such a name is
// shortened, its end should stay: a number, or the last two letters. Returns where this end begins. If the text isn't a
// name, returns its size.
size_t EndOfName(std::string_view text);

}  // namespace qd
