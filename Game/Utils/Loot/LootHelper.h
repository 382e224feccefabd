#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <span>

namespace qd {

// The versions of the loot and of the blueprints that the server has now. Each entry of a loot table says in which
// versions it is shown.
struct CurrentLootVersions {
    int Loot = 0, Blueprint = 0;
};

// The items that loot tables can drop, given by the paths of their entries: "lootTables.A.items.0".
namespace LootHelper {
bool TableHasValidItem(std::string_view tableName, const CurrentLootVersions& versions);
// Returns false for the loot of missions, and for loot that isn't part of these versions.
bool CanDisplayLootItem(const Context& entry, const CurrentLootVersions& versions);
// Whether the player has everything of this entry, such as all pieces of a blueprint.
bool IsComplete(const Context& entry);
// Tables without an icon are internal, and aren't shown.
bool CanDisplayLootTable(const Context* table);
// With `shouldRecurse`, a table inside a table is replaced by its entries. Each table is only used once.
std::vector<std::string> GetLootItems(
    std::span<const std::string> lootTables, const CurrentLootVersions& versions, bool sorted, bool shouldRecurse);
// Sorts by tier, kind, rarity and the order of the definitions.
void SortLootItems(std::vector<std::string>& paths);
}  // namespace LootHelper

}  // namespace qd
