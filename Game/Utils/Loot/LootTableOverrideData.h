#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <limits>

namespace qd {

struct LootTableItem {
    std::string mBlueprint;
    int mTier = 0;
    // The item only drops while the server's version of the loot is in this range.
    int mMinimumVersion = 0, mMaximumVersion = std::numeric_limits<int>::max();
};

// The server's changes to the items of a loot table.
struct LootTableOverrideData {
    std::string mName;
    std::string mOverrideType;  // "ModifyExisting" changes the table's entries; other types replace them
    int mMinimumProgress = 0;
    std::vector<LootTableItem> mItemOverrides, mItemRemoves;

    bool ModifiesExisting() const { return mOverrideType == "ModifyExisting"; }
    bool IsValid() const { return !mItemOverrides.empty() || (ModifiesExisting() && !mItemRemoves.empty()); }
    void WriteValuesToContext(Context& lootTable) const;
};

namespace LootHelper {
// Reads a line in which the server changes a loot table. `tokens` are the values of the line.
LootTableOverrideData CreateNewLootTableOverride(std::span<const std::string_view> tokens);
// The items in `items` are separated by semicolons. Each is written as "ITEM:TIER:FIRST:LAST", where FIRST and LAST are
// the versions of the loot in which the item drops.
std::vector<LootTableItem> CreateItemsForLootTableOverrides(std::string_view items);
}  // namespace LootHelper

namespace GameUtils {
// Whether the player already has the highest possible number of the item that a reward would give.
bool IsItemAtMax(const Context& item);
bool IsItemAtMax(std::string_view path);  // returns false if there is no such item
}  // namespace GameUtils

}  // namespace qd
