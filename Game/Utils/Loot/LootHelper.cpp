#include "Game/Utils/Loot/LootHelper.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Platform/Base/Text.h"
#include <limits>
#include <set>

namespace qd {

static constexpr int NO_LIMIT = std::numeric_limits<int>::max();

// Returns the entry's own value, or the value of the item that the entry drops.
static int OwnOrType(const Context& entry, const std::string& key, int orElse) {
    return entry.GetValueOrElse(key, entry.GetValueOrElse("type." + key, orElse));
}

static bool IsOpen(int minimum, int maximum, const Context& entry, const CurrentLootVersions& versions) {
    return minimum <= versions.Loot && versions.Loot <= maximum
        && OwnOrType(entry, "blueprintVersion", 0) <= versions.Blueprint;
}

static bool IsOpen(const Context& entry, const CurrentLootVersions& versions) {
    return IsOpen(entry.GetValueOrElse("minVersion", 0), entry.GetValueOrElse("maxVersion", NO_LIMIT), entry, versions);
}

bool LootHelper::TableHasValidItem(std::string_view tableName, const CurrentLootVersions& versions) {
    const auto* list = dynamic_cast<const ContextList*>(
        Context::Root().Exists("lootTables." + std::string(tableName) + ".items"));
    for (int i = 0; list && i < list->ListCount(); ++i)
        if (const Context* entry = list->ValueAt(i).GetContext(); entry && IsOpen(*entry, versions)) return true;
    return false;
}

bool LootHelper::CanDisplayLootItem(const Context& entry, const CurrentLootVersions& versions) {
    return entry.GetValueOrElse("category", "") != "mission" && IsOpen(entry, versions);
}

bool LootHelper::IsComplete(const Context& entry) {
    const Context* item = DefinitionOf(entry.GetValueOrElse("type.type", ""));
    const std::string tag = item ? item->GetValueOrElse("tag", "") : "";
    if (tag == "Blueprint") return BlueprintHelper::IsComplete(*item);
    const int most = item ? item->GetValueOrElse("lifeTimeCap", -1) : -1;
    return tag == "Consumable" && most > 0 && item->GetValueOrElse("consumableInstance.lifeTimeCount", 0) >= most;
}

bool LootHelper::CanDisplayLootTable(const Context* table) {
    return table && (table->GetValueOrElse("tag", "") != "LootTable" || !table->GetValueOrElse("iconName", "").empty());
}

// ---- Lists ----

namespace {

// Collects the items that loot tables can drop. Includes the items of tables inside them.
struct LootCollector {
    void AddTable(const std::string& id) {
        const Context* table = Seen.insert(id).second ? Context::Root().Exists("lootTables." + id) : nullptr;
        if (!table) return;
        if (const auto* list = dynamic_cast<const ContextList*>(table->Exists("items"))) return AddList(*list, id);
        for (std::string_view name : table->Keys()) {
            const std::string key(name);
            const Context* type = table->Exists(key + ".type");
            if (!type) continue;
            const bool isTable = type->GetValueOrElse("tag", "") == "LootTable"
                || table->GetValueOrElse(key + ".tag", "") == "LootTable";
            if (isTable && ShouldRecurse) AddTable(key);
            const bool isOpen = type->GetValueOrElse("minVersion", 0) <= Versions.Loot
                && Versions.Loot <= type->GetValueOrElse("maxVersion", NO_LIMIT);
            if (!isTable && isOpen) Paths.push_back("lootTables." + id + "." + key);
        }
    }

    void AddList(const ContextList& list, const std::string& id) {
        for (int i = 0; i < list.ListCount(); ++i) {
            const Context* entry = list.ValueAt(i).GetContext();
            // the server may list items that have no definition in this client
            if (!entry || !entry->Exists("type") || entry->GetValueOrElse("type.category", "") == "mission") continue;
            // an entry without a minimum or maximum version is never shown
            const int minimum = OwnOrType(*entry, "minVersion", NO_LIMIT),
                      maximum = OwnOrType(*entry, "maxVersion", -1);
            if (!IsOpen(minimum, maximum, *entry, Versions)) continue;
            if (ShouldRecurse && entry->GetValueOrElse("type.tag", "") == "LootTable")
                AddTable(entry->GetValueOrElse("type.type", ""));
            else Paths.push_back("lootTables." + id + ".items." + ToText(i));
        }
    }

    const CurrentLootVersions& Versions;
    const bool ShouldRecurse;
    std::set<std::string> Seen = {};
    std::vector<std::string> Paths = {};
};

}  // namespace

std::vector<std::string> LootHelper::GetLootItems(
    std::span<const std::string> lootTables, const CurrentLootVersions& versions, bool sorted, bool shouldRecurse) {
    LootCollector collector{versions, shouldRecurse};
    for (const std::string& id : lootTables) collector.AddTable(id);
    if (sorted) SortLootItems(collector.Paths);
    return std::move(collector.Paths);
}

void LootHelper::SortLootItems(std::vector<std::string>& paths) {
    struct Entry {
        int Tier;
        std::string Tag;
        std::array<int, 3> Order;
        std::string Type, Path;
    };

    std::vector<Entry> entries;
    for (std::string& path : paths) {
        const auto number = [&](const char* key) { return Context::Root().GetValueOrElse(path + key, 0); };
        const auto text = [&](const char* key) { return Context::Root().GetValueOrElse(path + key, ""); };
        entries.push_back({number(".tier"), text(".type.tag"),
            {number(".type.rarity"), number(".type.sortOrder"), number(".type.objectorder")}, text(".type.type"),
            path});
    }
    std::ranges::stable_sort(entries, [](const Entry& a, const Entry& b) {  // the kinds (`Tag`) are sorted from Z to A
        return std::tie(a.Tier, b.Tag, a.Order, a.Type) < std::tie(b.Tier, a.Tag, b.Order, b.Type);
    });
    std::ranges::transform(entries, paths.begin(), &Entry::Path);
}

}  // namespace qd
