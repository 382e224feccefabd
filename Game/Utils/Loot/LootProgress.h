#pragma once
#include "Game/Utils/Loot/LootHelper.h"

namespace qd {

// The player's progress in a loot table that opens in steps. When the player has completed enough items of a step, such
// as all pieces of a blueprint, they can also win the items of the next step.
struct LootProgress {
    int Step = 0;  // the first step that has an incomplete item
    // how many items of `Step` are complete, and how many must be complete to open the next step
    int Complete = 0, Needed = 0;
    int Reached = 0;  // the last step that is open
    int Last = 0;
    // the table's title, and the path of the entry that the player should complete next: "lootTables.A.items.3"
    std::string Title = {}, Next = {};

    // Returns the progress in the last of the given tables, or in the last table inside that one.
    static LootProgress In(std::span<const std::string> tables, const CurrentLootVersions& versions);
};

}  // namespace qd
