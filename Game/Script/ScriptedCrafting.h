#pragma once
#include "Game/UIControllers/Crafting/CraftingDialog.h"

namespace qd::ScriptedCrafting {

// The dialog with this tag, if it is an open workshop, else null.
CraftingDialog* Find(std::string_view tag);
DynamicZelTableComponent* FindTable(std::string_view tag);
// Scrolls the page that is shown to an item, or to the first item if this one isn't in the list. Returns true if the
// item's column is in the right half.
bool ScrollToItem(std::string_view tag, std::string_view item);

}  // namespace qd::ScriptedCrafting
