#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <limits>

namespace qd {

struct LootTableItem {
    std::string mBlueprint;  // what drops
    int mTier = 0;
    // the versions of loot for which it drops, both included
    int mMinimumVersion = 0, mMaximumVersion = std::numeric_limits<int>::max();
};

// How the server changes what a loot table holds.
struct LootTableOverrideData {
    std::string mName;          // of the table
    std::string mOverrideType;  // "ModifyExisting" changes entries, all others replace them
    int mMinimumProgress = 0;
    std::vector<LootTableItem> mItemOverrides, mItemRemoves;

    bool ModifiesExisting() const { return mOverrideType == "ModifyExisting"; }
    bool IsValid() const { return !mItemOverrides.empty() || (ModifiesExisting() && !mItemRemoves.empty()); }
    void WriteValuesToContext(Context& lootTable) const;
};

namespace LootHelper {
// The server's line: "v,-1,lto,TABLE,type,progress,items,items to remove".
LootTableOverrideData CreateNewLootTableOverride(std::span<const std::string_view> tokens);
std::vector<LootTableItem> CreateItemsForLootTableOverrides(std::string_view items);  // "A:tier:from:to;B"
}  // namespace LootHelper

namespace GameUtils {
// Whether the player has as many as possible of what a reward would give.
bool IsItemAtMax(const Context& item);
bool IsItemAtMax(std::string_view path);  // false when nothing is there
}  // namespace GameUtils

}  // namespace qd
