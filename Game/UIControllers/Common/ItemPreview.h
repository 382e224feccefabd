#pragma once
#include <string_view>

namespace qd {

// Opens a dialog about an item that the player can buy or win. `row` is the path of the offer or prize in the data
// tree. The value "type" at this path is the item.
void ShowItemPreview(std::string_view row);
// Like `ShowItemPreview`, for a prize of an event or a war. `type` is the prize's type, and `prize` its path in the
// data tree.
void ShowPrizePreview(std::string_view type, std::string_view prize);

}  // namespace qd
