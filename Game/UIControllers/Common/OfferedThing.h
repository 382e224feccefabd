#pragma once
#include <string_view>

namespace qd {

// Shows all about a thing that is sold or given, by the path of its row, with "type" in it. A ship is shown with its
// parts.
void ShowOffered(std::string_view row);
// The same for a prize. At its path are the parts of a ship that comes with some.
void ShowPrize(std::string_view type, std::string_view prize);

}  // namespace qd
