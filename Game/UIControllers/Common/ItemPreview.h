#pragma once
#include <string_view>

namespace qd {

// Opens a dialog about an item that is sold or given. `row` is the path of a node with the item's "type". A ship is
// shown with its parts.
void ShowItemPreview(std::string_view row);
// The same for a prize. The node at `prize` has the parts of a ship that comes with some.
void ShowPrizePreview(std::string_view type, std::string_view prize);

}  // namespace qd
