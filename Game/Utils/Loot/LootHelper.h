#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <span>

namespace qd {

// The versions of loot and blueprints that the server is at. Loot that came later, or that is gone by then, isn't
// shown.
struct LootVersions {
    int Loot = 0, Blueprint = 0;
};

// What loot tables can drop, as paths of their entries: "lootTables.A.items.0".
namespace LootHelper {
bool TableHasValidItem(std::string_view tableName, const LootVersions& versions);
// What belongs to missions isn't shown.
bool CanDisplayLootItem(const Context& entry, const LootVersions& versions);
// The player has all that there is of it, such as a whole blueprint.
bool IsComplete(const Context& entry);
// Tables without an icon are internal.
bool CanDisplayLootTable(const Context* table);
// With `shouldRecurse` the entries of tables inside tables take their place; each table counts once.
std::vector<std::string> GetLootItems(
    std::span<const std::string> lootTables, const LootVersions& versions, bool sorted, bool shouldRecurse);
// Sorts by tier, kind, rarity and the order of the definitions.
void SortLootItems(std::vector<std::string>& paths);
}  // namespace LootHelper

}  // namespace qd
