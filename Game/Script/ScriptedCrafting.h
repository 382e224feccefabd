#pragma once
#include "Game/UIControllers/Crafting/CraftingDialog.h"

namespace qd::ScriptedCrafting {

// The dialog with this tag, if it is an open workshop, else null.
CraftingDialog* Find(std::string_view tag);
DynamicZelTableComponent* FindTable(std::string_view tag);
// Scrolls the open page to an item. If the list doesn't contain the item, scrolls to the first one. Returns true if the
// item's column is in the right half of the list.
bool ScrollToItem(std::string_view tag, std::string_view item);

}  // namespace qd::ScriptedCrafting
