#pragma once
#include <string_view>

namespace qd {

// Returns where the part of a name begins that should stay when the name is shortened: a number, or the last two
// letters. Names such as "Long Night 1" and "Long Night 2" differ only there. If the text isn't a name, returns its
// size.
size_t EndOfName(std::string_view text);

}  // namespace qd
