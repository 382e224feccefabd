#pragma once
#include <string_view>

namespace qd {

// Names that begin alike, such as "Long Night 1" and "Long Night 2", differ at their end: in a number, or else in the
// last letters. Returns where that end begins. If there is none, or the text isn't a name, returns the text's size.
size_t EndOfName(std::string_view text);

}  // namespace qd
