#pragma once
#include <string_view>

namespace qd {

// Names that begin alike, such as "Long Night 1" and "Long Night 2", differ in their end: a number, else the last
// letters. Tells where that end begins; the text's size when there is none, or when the text is no name.
size_t EndOfName(std::string_view text);

}  // namespace qd
