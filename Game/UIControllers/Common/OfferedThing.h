#pragma once
#include <string_view>

namespace qd {

// All about a thing that is sold or given, at the place of its row, with "type" in it: a ship with what it bears.
void ShowOffered(std::string_view row);
// The same of a prize, at whose place stand the parts of a ship that comes with some.
void ShowPrize(std::string_view type, std::string_view prize);

}  // namespace qd
