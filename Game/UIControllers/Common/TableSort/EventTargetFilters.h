// Ways to sort and filter recipes, the targets of events, and prizes.
#pragma once
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"

namespace qd {

// Sorts recipes by category. Within a category, the best ones come first. Upgrades are also sorted by faction and
// class.
SortCategory RecipeTabSort();

struct TargetFactionInfo {
    std::string name, displayName, iconPath;
};
struct LootCategoryInfo {
    std::string lootCategoryName, filterImagePath;
};

// Filters for the targets of an event. The player can choose factions, and kinds of loot that a target can bring. There
// is a filter for each faction and each kind of loot that the listed targets have.
namespace EventTargetFilters {
std::optional<TargetFactionInfo> GetTargetFactionInfo(const Context& target);
std::vector<LootCategoryInfo> FetchLootCategories(const Context& target);  // lists each category only once
FilterState OfFaction(const TargetFactionInfo& faction);
// `sort` is the component to which the filter will be added.
FilterState OfLootCategory(const LootCategoryInfo& category, const TableSortComponent& sort);
void AddFor(const std::vector<std::string>& targets, TableSortComponent& factions, TableSortComponent& loot);
void AddForPrizes(const std::vector<std::string>& prizes, TableSortComponent& sort);
}  // namespace EventTargetFilters

}  // namespace qd
