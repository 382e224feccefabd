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
// Adds a row for each item that the box may contain. Items may be in groups, of which the box contains one item each.
// Then each group has a title from the box's definition.
void PopulateItemsTable(const MysteryBoxData& data, DynamicZelTableComponent& table, Label* contentsTitle);
}  // namespace MysteryBoxUtils

}  // namespace qd
