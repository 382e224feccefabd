#pragma once
#include "Game/Utils/Loot/MysteryBoxUtils.h"

namespace qd {

class DynamicZelTableComponent;
class Label;

// The value of a row. Rows with a title have a plain text instead.
struct MysteryBoxTableItem : ZelObject {
    explicit MysteryBoxTableItem(MysteryBoxItemData item) : Item(std::move(item)) {}
    const MysteryBoxItemData Item;
};

namespace MysteryBoxUtils {
// Adds the possible contents of a box to the table. If the contents are drawn in groups, each group has a title. The
// titles come from the box's definition.
void PopulateItemsTable(const MysteryBoxData& data, DynamicZelTableComponent& table, Label* contentsTitle);
}  // namespace MysteryBoxUtils

}  // namespace qd
