#include "Game/UIControllers/Common/TableSort/EventTargetFilters.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

// ---- Recipes ----

constexpr std::string_view RACE_ORDER[] = {
    "Rebel", "Ivra", "IrSec", "Merc", "IrMil", "IrSpec", "AXIS", "Altairian", "Umbra", "Marauder"};
constexpr std::string_view CLASS_ORDER[] = {
    "frigate", "cruiser", "destroyer", "battleship", "cutter", "defender", "specialist", "carrier"};

template <size_t N> static int RankIn(const std::string_view (&order)[N], std::string_view value) {
    const auto found = std::ranges::find(order, value);
    return found == std::end(order) ? 0 : static_cast<int>(found - order) + 1;
}

SortCategory RecipeTabSort() {
    SortCategory category;
    category.DisplayName = "[/s.sort_recipes]";
    category.Selected = true;
    category.CustomSort = [](std::vector<ListedItem>& things) {
        struct Recipe {
            ListedItem Listed;
            std::array<int, 7> Keys;
        };
        std::vector<Recipe> recipes;
        for (const ListedItem& thing : things) {
            const Context* recipe = thing.Thing;
            const Context* product = recipe ? recipe->Exists("finalItemType") : nullptr;
            // negative, because the items with the highest numbers come first
            const auto number = [&](std::string_view key) { return product ? -product->GetValueOrElse(key, 0) : 0; };
            const bool isUpgrade = recipe && recipe->GetValueOrElse("productType.invCategory", "") == "Upgrade";
            const int race = isUpgrade && product ? -RankIn(RACE_ORDER, product->GetValueOrElse("faction", "Rebel"))
                                                  : 0;
            const int hull = isUpgrade && product
                ? -RankIn(CLASS_ORDER, product->GetValueOrElse("hullCategory", "frigate"))
                : 0;
            recipes.push_back({thing,
                {recipe ? recipe->GetValueOrElse("productType.invCategoryData.sortOrder", 0) : 0, isUpgrade,
                    number("rarity"), race, hull, number("sortOrder"),
                    number(isUpgrade ? "markLevel" : "objectorder")}});
        }
        std::ranges::stable_sort(recipes, std::less(), &Recipe::Keys);
        for (size_t i = 0; i < things.size(); ++i) things[i] = recipes[i].Listed;
    };
    return category;
}

// ---- Targets of events ----

std::optional<TargetFactionInfo> EventTargetFilters::GetTargetFactionInfo(const Context& target) {
    int player = 0;
    const Context* factions = Context::Root().Exists("factions");
    if (!factions || !target.TryGetValue("playerIdOverride", player)) return std::nullopt;
    for (std::string_view key : factions->Keys())
        if (const Context* faction = factions->Exists(key);
            faction && faction->GetValueOrElse("overrideId", 0) == player)
            return TargetFactionInfo{faction->GetValueOrElse("type", ""), faction->GetValueOrElse("name", ""),
                faction->GetValueOrElse("icon", "")};
    return std::nullopt;
}

std::vector<LootCategoryInfo> EventTargetFilters::FetchLootCategories(const Context& target) {
    std::vector<LootCategoryInfo> categories;
    const auto add = [&](const Context* item) {
        const LootCategoryInfo info{item ? item->GetValueOrElse("type.invCategoryData.name", "") : std::string(),
            item ? item->GetValueOrElse("type.invCategoryData.image", "") : std::string()};
        if (!info.lootCategoryName.empty()
            && std::ranges::find(categories, info.lootCategoryName, &LootCategoryInfo::lootCategoryName)
                == categories.end())
            categories.push_back(info);
    };
    for (const char* kind : {"loot", "generalLoot"}) {  // the list of targets shows the loot of both tables
        const std::string name = target.GetValueOrElse(kind, "");
        const Context* table = name.empty() ? nullptr : Context::Root().Exists("lootTables." + name);
        if (!table) continue;
        if (const auto* items = dynamic_cast<const ContextList*>(table->Exists("items"))) table = items;
        for (std::string_view key : table->Keys()) add(table->Exists(key));
    }
    return categories;
}

FilterState EventTargetFilters::OfFaction(const TargetFactionInfo& faction) {
    return {.Filter = faction.name,
        .DisplayName = faction.displayName,
        .Matches =
            [name = faction.name](const Context& target) {
                const auto info = GetTargetFactionInfo(target);
                return info && info->name == name;
            },
        .FilterImage = faction.iconPath,
        .Group = "faction"};
}

// Hides a target only if none of its categories is selected. Nearly all targets have loot of every category, so they
// would all disappear if the player switched off a single one.
FilterState EventTargetFilters::OfLootCategory(const LootCategoryInfo& category, const TableSortComponent& sort) {
    return {.Filter = category.lootCategoryName,
        .DisplayName = category.lootCategoryName,
        .Matches =
            [&sort, name = category.lootCategoryName](const Context& target) {
                const auto all = FetchLootCategories(target);
                return std::ranges::find(all, name, &LootCategoryInfo::lootCategoryName) != all.end()
                    && std::ranges::none_of(
                        all, [&](const auto& other) { return sort.IsFilterSelected(other.lootCategoryName); });
            },
        .FilterImage = category.filterImagePath,
        .Group = "loot"};
}

// Adds the filters if there are at least two. A single one would match everything in the list.
static void AddChoice(TableSortComponent& sort, const std::vector<FilterState>& filters) {
    if (filters.size() < 2) return;
    for (const FilterState& filter : filters) sort.AddCustomFilter(filter);
}

static bool Has(const std::vector<FilterState>& filters, std::string_view key) {
    return std::ranges::find(filters, key, &FilterState::Filter) != filters.end();
}

void EventTargetFilters::AddFor(
    const std::vector<std::string>& targets, TableSortComponent& factions, TableSortComponent& loot) {
    std::vector<FilterState> ofFactions, ofLoot;
    for (const std::string& path : targets) {
        const Context* target = Context::Root().Exists(path);
        if (!target) continue;
        if (const auto faction = GetTargetFactionInfo(*target);
            faction && !faction->displayName.empty() && !Has(ofFactions, faction->name))
            ofFactions.push_back(OfFaction(*faction));
        for (const LootCategoryInfo& category : FetchLootCategories(*target))
            if (!Has(ofLoot, category.lootCategoryName)) ofLoot.push_back(OfLootCategory(category, loot));
    }
    AddChoice(factions, ofFactions);
    AddChoice(loot, ofLoot);
}

static std::string KindOfPrize(const Context& prize) { return prize.GetValueOrElse("type.invCategoryData.name", ""); }

static std::string FactionOfPrize(const Context& prize) {
    return prize.GetNonEmptyStringOrElse("reward.faction", prize.GetValueOrElse("reward.finalItemType.faction", ""));
}

void EventTargetFilters::AddForPrizes(const std::vector<std::string>& prizes, TableSortComponent& sort) {
    std::vector<FilterState> kinds, factions;
    for (const std::string& path : prizes) {
        const Context* prize = Context::Root().Exists(path);
        if (!prize) continue;
        const std::string kind = KindOfPrize(*prize), faction = FactionOfPrize(*prize);
        if (!kind.empty() && !Has(kinds, kind))
            kinds.push_back({.Filter = kind,
                .DisplayName = kind,
                .Matches = [kind](const Context& other) { return KindOfPrize(other) == kind; },
                .FilterImage = prize->GetValueOrElse("type.invCategoryData.image", ""),
                .Group = "kind"});
        const Context* known = faction.empty() ? nullptr : Context::Root().Exists("factions." + faction);
        if (known && !known->GetValueOrElse("name", "").empty() && !Has(factions, faction))
            factions.push_back({.Filter = faction,
                .DisplayName = known->GetValueOrElse("name", ""),
                .Matches = [faction](const Context& other) { return FactionOfPrize(other) == faction; },
                .FilterImage = known->GetValueOrElse("icon", ""),
                .Group = "faction"});
    }
    AddChoice(sort, kinds);
    AddChoice(sort, factions);
}

}  // namespace qd
