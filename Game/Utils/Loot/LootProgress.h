#pragma once
#include "Game/Utils/Loot/LootHelper.h"

namespace qd {

// How far the player has got in a loot table that opens step by step: whoever has enough of a step's items complete,
// such as all pieces of a blueprint, wins those of the next one, too.
struct LootProgress {
    int Step = 0;                  // the step of the first item that isn't complete
    int Complete = 0, Needed = 0;  // items of that step: how many are complete, and how many open the next one
    int Reached = 0;               // the step that is open
    int Last = 0;
    std::string Title = {}, Next = {};  // the table's title; the entry to complete next, "lootTables.A.items.3"

    // The progress in the last of these tables. Of several tables inside a table, the last one counts, too.
    static LootProgress In(std::span<const std::string> tables, const LootVersions& versions);
};

}  // namespace qd
