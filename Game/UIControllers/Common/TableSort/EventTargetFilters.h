// Ways to sort and filter recipes, the targets of events, and prizes.
#pragma once
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"

namespace qd {

// Recipes: by category, then the best first; upgrades also by faction and class.
SortCategory RecipeTabSort();

struct TargetFactionInfo {
    std::string name, displayName, iconPath;
};
struct LootCategoryInfo {
    std::string lootCategoryName, filterImagePath;
};

// Filters for an event's targets: by faction, and by what can be won from them. A dialog adds a filter for each faction
// and each kind of loot that its targets have.
namespace EventTargetFilters {
std::optional<TargetFactionInfo> GetTargetFactionInfo(const Context& target);
std::vector<LootCategoryInfo> FetchLootCategories(const Context& target);  // each once
FilterState OfFaction(const TargetFactionInfo& faction);
FilterState OfLootCategory(const LootCategoryInfo& category, const TableSortComponent& sort);  // sort: gets the filter
void AddFor(const std::vector<std::string>& targets, TableSortComponent& factions, TableSortComponent& loot);
// The same for prizes: by their category, and by who builds such things.
void AddForPrizes(const std::vector<std::string>& prizes, TableSortComponent& sort);
}  // namespace EventTargetFilters

}  // namespace qd
