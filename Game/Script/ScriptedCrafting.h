#pragma once
#include "Game/UIControllers/Crafting/CraftingDialog.h"

namespace qd::ScriptedCrafting {

// The workshop, if the dialog with this tag is one and is open; null for none.
CraftingDialog* Find(std::string_view tag);
DynamicZelTableComponent* FindTable(std::string_view tag);  // its open page
// Brings an item to the middle of that page, the first one if it isn't listed. True when it stands on the right half.
bool ScrollToItem(std::string_view tag, std::string_view item);

}  // namespace qd::ScriptedCrafting
