#pragma once
#include "Game/Utils/Loot/MysteryBoxUtils.h"

namespace qd {

class DynamicZelTableComponent;
class Label;

// A row that shows an item. The table's other rows are titles, which are plain texts.
struct MysteryBoxTableItem : ZelObject {
    explicit MysteryBoxTableItem(MysteryBoxItemData item) : Item(std::move(item)) {}
    const MysteryBoxItemData Item;
};

namespace MysteryBoxUtils {
// Adds a row for each item that the box may contain. If the items are in groups, the box contains one item of each.
void PopulateItemsTable(const MysteryBoxData& data, DynamicZelTableComponent& table, Label* contentsTitle);
}  // namespace MysteryBoxUtils

}  // namespace qd
