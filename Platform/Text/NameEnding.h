#pragma once
#include <string_view>

namespace qd {

// Names such as "Long Night 1" and "Long Night 2" only differ at their end. Returns where that end begins, which is a
// number or the last letters. If the text isn't such a name, returns its size. A shortened name can so keep its end.
size_t EndOfName(std::string_view text);

}  // namespace qd
