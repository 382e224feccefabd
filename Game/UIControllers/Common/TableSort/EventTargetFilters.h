// Ways to sort and filter recipes, the targets of events, and prizes.
#pragma once
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"

namespace qd {

// Sorts recipes by category, then the best first. Upgrades are also sorted by faction and class.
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
std::vector<LootCategoryInfo> FetchLootCategories(const Context& target);  // each category only once
FilterState OfFaction(const TargetFactionInfo& faction);
// `sort` is the component that gets the filter.
FilterState OfLootCategory(const LootCategoryInfo& category, const TableSortComponent& sort);
void AddFor(const std::vector<std::string>& targets, TableSortComponent& factions, TableSortComponent& loot);
// Adds filters for prizes: by their category, and by the faction that builds them.
void AddForPrizes(const std::vector<std::string>& prizes, TableSortComponent& sort);
}  // namespace EventTargetFilters

}  // namespace qd
