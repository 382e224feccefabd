#pragma once
#include "Game/Utils/Loot/MysteryBoxUtils.h"

namespace qd {

class DynamicZelTableComponent;
class Label;

// A row's value. Titles are plain texts.
struct MysteryBoxTableItem : ZelObject {
    explicit MysteryBoxTableItem(MysteryBoxItemData item) : Item(std::move(item)) {}
    const MysteryBoxItemData Item;
};

namespace MysteryBoxUtils {
// Adds what may be in the box. Where it is drawn in groups, each has its title; the texts are the box's own.
void PopulateItemsTable(const MysteryBoxData& data, DynamicZelTableComponent& table, Label* contentsTitle);
}  // namespace MysteryBoxUtils

}  // namespace qd
