#pragma once
#include "Game/UIControllers/Crafting/CraftingDialog.h"

namespace qd::ScriptedCrafting {

// The workshop's dialog, if the dialog with this tag is one and is open, else null.
CraftingDialog* Find(std::string_view tag);
DynamicZelTableComponent* FindTable(std::string_view tag);  // the list on the open page
// Scrolls the open page to an item, or to the first one if it isn't listed. True when its column is in the right half.
bool ScrollToItem(std::string_view tag, std::string_view item);

}  // namespace qd::ScriptedCrafting
