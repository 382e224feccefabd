#pragma once
#include <string_view>

namespace qd {

// All about a thing that is sold or given, at the place of its row, with "type" in it: a ship with what it bears.
void ShowOffered(std::string_view row);

}  // namespace qd
