#pragma once
#include <string_view>

namespace qd {

// Where that end of a name begins by which people tell it from others that begin alike: its number, or its last
// letters. Behind the text when it has none, as whatever is longer than a name.
size_t EndOfName(std::string_view text);

}  // namespace qd
