// Popups show stats in groups. This file finds which stats of each group an object has, and writes them to the popups'
// lists.
#include "Game/Data/GameState.h"
#include "Game/Data/ObjectContext.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

using Item = StatsOverflowDataItem;
static constexpr std::string_view CARRIER_FIELD = "stats_carrier_field";

static std::string TextIn(const Context& object, std::string_view key) { return object.GetValueOrElse(key, ""); }

static bool Holds(const auto& list, std::string_view text) {
    return std::ranges::find(list, text) != std::ranges::end(list);
}

// Finds the paths in a text's placeholders, such as "a" and "b.c" in "[a:L] of [b.c]".
static std::vector<std::string> PathsIn(std::string_view text) {
    std::vector<std::string> paths;
    for (size_t open = 0; (open = text.find('[', open)) != std::string_view::npos; ++open) {
        const size_t end = text.find_first_of(":]", open), close = text.find(']', open);
        if (close == std::string_view::npos) break;
        if (end > open + 1) {
            paths.emplace_back(text.substr(open + 1, end - open - 1));
            open = close;
        }
    }
    return paths;
}

static bool HasValue(const Context& object, const std::string& path, bool isText) {
    return isText ? !TextIn(object, path).empty() : object.GetValueOrElse(path, 0.0f) != 0;
}

// Finds the colon before the values in a label such as "Range: [rangeMin] to [rangeMax]".
static size_t FindColon(std::string_view label) {
    int depth = 0;
    for (size_t i = 0; i < label.size(); ++i) {
        if (label[i] == '[') ++depth;
        if (label[i] == ']') --depth;
        if (label[i] == ':' && depth == 0) return i;
    }
    return std::string_view::npos;
}

// The stats of one object that popups show, in the order in which they were found.
struct PopupStats {
    // `VALUES` leaves out stats that are 0, and is used while definitions are built.
    enum class Shows { VALUES, ALL_THAT_ARE_THERE };

    void Add(const Context& object, const Item& item, std::string_view key, Shows shows) {
        std::vector<std::string> names;
        if (!IsShown(object, item, key, shows, names)) return;
        UsedNames.insert(UsedNames.end(), names.begin(), names.end());
        auto list = std::ranges::find(Lists, item.ContextKey, [](const auto& row) { return row.first; });
        if (list != Lists.end() && Holds(AddedKeys, key)) return;
        if (list == Lists.end()) list = Lists.insert(list, {item.ContextKey, {}});
        list->second.push_back(fmt::format(">!/dialog.statsCategories.{}", key));
        AddedKeys.emplace_back(key);
    }

    // the rows of each list, with the key under which the object gets the list
    std::vector<std::pair<std::string_view, std::vector<std::string>>> Lists;
    std::vector<std::string> AddedKeys;

private:
    bool IsShown(const Context& object, const Item& item, std::string_view key, Shows shows,
        std::vector<std::string>& names) const {
        std::string label = Context::Root().GetValueOrElse(fmt::format("s.{}", key), "");
        if (label.empty()) return false;
        constexpr std::string_view WIDE_COLON = "\uFF1A";
        for (size_t at; (at = label.find(WIDE_COLON)) != std::string::npos;)
            label.replace(at, WIDE_COLON.size(), 1, ':');
        const Context* category = Context::Root().Exists(fmt::format("dialog.statsCategories.{}", key));
        const std::string type = category ? TextIn(*category, "genericStatType") : "";
        const bool isText = Holds(item.StringStatsKeys, key);
        const size_t colon = FindColon(label);
        if (colon == std::string::npos) {
            if (type.empty()) return true;
            names.push_back(type);
            const auto* list = dynamic_cast<const IContextList*>(object.Exists(type));
            const bool hasValue = list && !isText ? list->ListCount() > 0 : HasValue(object, type, isText);
            return hasValue && !Holds(UsedNames, type);
        }
        for (std::string& path : PathsIn(std::string_view(label).substr(colon))) {
            if (path.find("/s.") != std::string::npos && !type.empty()) path = type;
            const bool hasValue = shows == Shows::ALL_THAT_ARE_THERE ? object.GetValueOrElse(path, -1.0f) != -1
                                                                     : HasValue(object, path, isText);
            if (!hasValue || Holds(UsedNames, path)) return false;
            names.push_back(std::move(path));
        }
        return true;
    }

    std::vector<std::string> UsedNames;  // values that are in a list already, as each one is shown only once
};

// Adds a row only if the list doesn't have it, as a popup may open twice.
static void AddRow(Context& object, std::string_view key, std::string_view row) {
    if (const Ref<ContextList> list = object.Get<ContextList>(key)) list->SetItem("NEW_DISTINCT", row);
}

static bool HasHiddenCarrierBoost(const Context& object) {
    const auto* hidden = dynamic_cast<const IContextList*>(object.Exists("hiddenConditionalEquipmentRedirects"));
    if (hidden)
        for (ContextValue item : hidden->GetValueIterator())
            if (item.GetContext() && !TextIn(*item.GetContext(), "carrierBoost_type").empty()) return true;
    return false;
}

// Some lines in a hull's own list are about stats that are now in popups. Replaces these lines by lines that open the
// popups.
static void RebuildBoostLines(Context& hull, const StatsOverflowData& all, const std::vector<const Item*>& items,
    const PopupStats& popups, const std::vector<std::string_view>& ignored) {
    auto* lines = dynamic_cast<ContextStaticStringList*>(hull.Exists("passiveBoostStats"));
    if (!lines) return;
    std::vector<std::string> kept, opening;
    for (const Item* item : items) {
        for (ContextValue value : lines->GetValueIterator()) {
            const std::string line(value.Text());
            const size_t dot = line.find('.');
            const std::string key = dot == std::string::npos || line.size() < dot + 2
                ? line
                : line.substr(dot + 1, line.size() - dot - 2);
            if (Holds(ignored, key)) continue;
            if (!Holds(popups.AddedKeys, key) && !Holds(kept, line)) {
                kept.push_back(line);
                continue;
            }
            const Item* opened = all.GetOverflowDataFromStatKey(item->StatKey);
            const bool hasPopup = opened
                && std::ranges::any_of(popups.Lists, [&](const auto& row) { return row.first == opened->ContextKey; });
            const std::string opener = fmt::format("[/s.{}]", item->StatKey);
            if (hasPopup && !Holds(opening, opener) && !Holds(kept, opener)) opening.push_back(opener);
        }
    }
    lines->RemoveKey(ContextKey(IContextList::CLEAR_LIST_STR));
    for (const auto* part : {&kept, &opening})
        for (const std::string& line : *part) lines->SetItem("NEW", line);
}

void GameState::AddStatsPopupContextList(Context& object, std::vector<const StatsOverflowDataItem*> items) const {
    const std::string ignoredText = TextIn(object, "ignoreStatsStrings"),
                      event = TextIn(object, "spawnNebula_triggerEvent");
    const std::vector<std::string_view> ignored = Split(ignoredText, ',');
    if (HasHiddenCarrierBoost(object))
        std::erase_if(items, [](const Item* item) { return item->StatKey == CARRIER_FIELD; });
    PopupStats popups;
    for (const Item* item : items)
        for (std::string_view key : item->SupportedStatsKeys())
            if (!Holds(ignored, key)) popups.Add(object, *item, key, PopupStats::Shows::VALUES);
    if (popups.Lists.empty()) return;
    for (const auto& [key, rows] : popups.Lists)
        // Some rows are about a cloud that appears at a certain event in battle. Such a row is only added if it is
        // about the event in this object's "spawnNebula_triggerEvent".
        for (const std::string& row : rows) {
            const bool isOfEvent = FindIgnoringCase(row, "spawnNebula_triggerEvent") != std::string::npos;
            if (event.empty() || !isOfEvent || FindIgnoringCase(row, event) != std::string::npos)
                AddRow(object, key, row);
        }
    if (TextIn(object, "tag") == "Hull") RebuildBoostLines(object, mStatsOverflowData, items, popups, ignored);
}

std::vector<std::string> GameState::FindStatsOfGroup(const Context& object, std::string_view contextKey) const {
    const Item* item = mStatsOverflowData.GetOverflowDataFromContextKey(contextKey);
    std::vector<std::string> found;
    if (!item) return found;
    // The first stat of a weapon is its damage. Its key depends on the type of damage.
    const auto* weapon = dynamic_cast<const ObjectContext*>(&object);
    if (const Context* types = weapon && weapon->Is("WeaponObjectContext") ? Context::Root().Exists("damageTypes")
                                                                           : nullptr)
        for (std::string_view id : types->Keys()) {
            const Context* type = types->Exists(id);
            if (!type || TextIn(*type, "dataName").empty() || TextIn(*type, "dataName") != TextIn(object, "category"))
                continue;
            const auto paths = PathsIn(TextIn(*type, "dpsStatKey"));  // the text is a reference such as "[/s.stats_X]"
            found.push_back(paths.empty() || !paths[0].starts_with("/s.") ? "stats_Weapon_DPS" : paths[0].substr(3));
            break;
        }
    PopupStats popups;
    for (std::string_view key : item->SupportedStatsKeys())
        popups.Add(object, *item, key, PopupStats::Shows::ALL_THAT_ARE_THERE);
    found.insert(found.end(), popups.AddedKeys.begin(), popups.AddedKeys.end());
    return found;
}

void GameState::AddStatsPopupContextListWithContextKey(Context* object, std::string_view contextKey) const {
    if (!object) return;
    for (const std::string& key : FindStatsOfGroup(*object, contextKey))
        AddRow(*object, contextKey, ">!/dialog.statsCategories." + key);
}

void GameState::RemoveStatPopupContext(Context& object, std::string_view contextKey) const {
    object.ClearData(contextKey);
}

}  // namespace qd
