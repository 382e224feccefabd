#pragma once
#include <string_view>

namespace qd {

// Returns where the ending of a name begins: its number, or its last two letters. A shortened name keeps its ending,
// since names such as "Long Night 1" and "Long Night 2" differ only there. If the text isn't a name, returns its size.
size_t EndOfName(std::string_view text);

}  // namespace qd
