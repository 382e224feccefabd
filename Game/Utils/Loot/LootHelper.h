#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <span>

namespace qd {

// The server's versions of loot and of blueprints. Loot that belongs only to other versions isn't shown.
struct LootVersions {
    int Loot = 0, Blueprint = 0;
};

// What loot tables can drop, as paths of their entries: "lootTables.A.items.0".
namespace LootHelper {
bool TableHasValidItem(std::string_view tableName, const LootVersions& versions);
// False for loot of missions, and for loot of other versions.
bool CanDisplayLootItem(const Context& entry, const LootVersions& versions);
// Whether the player has all that there is of it, such as a whole blueprint.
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
