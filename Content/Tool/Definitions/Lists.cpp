// Lists the definitions of each kind, and the tables of levels.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Game/Data/DefinitionCreation.h"

namespace qd {

// Makes a record for each stat that has none. The key of the stat's value is found in the stat's text, where it stands
// in brackets.
void AddStatRecords(DefinitionBuild& build) {
    // The first row that fits wins, so the order matters: a key with both "hield" and "ange" gets
    // the shield icon. Most pieces lack their first letter, so that "Shield" and "shield" both
    // fit. The empty text in the last row fits everything, which is why the result of the search
    // below is used without a check. It must stay last.
    static constexpr std::pair<std::string_view, std::string_view> ICONS[] = {{"restrict", "status_lock_big"},
        {"hield", "stat_shield"}, {"rmor", "stat_armor_ablative"}, {"ange", "stat_range"}, {"peed", "stat_speed"},
        {"ealth", "stat_health"}, {"argo", "stat_cargo"}, {"ime", "stat_time"}, {"uration", "stat_time"},
        {"Mass", "stat_mass"}, {" mass", "stat_mass"}, {"esist", "stat_resistance"}, {"amage", "stat_dps"},
        {"", "stat_special"}};
    constexpr int LAST = 100;  // sorts these stats behind the main ones, which have numbers of their own
    const Ref<Context> texts = build.Root().Get("s"), all = build.Root().Get("dialog.statsCategories");
    std::vector<std::string> keys;
    // Stats that already have a record are left out, so their icons and order aren't overwritten.
    for (std::string_view key : texts->Keys())
        if (key.starts_with("stats_") && !all->Exists(key)) keys.emplace_back(key);
    for (const std::string& key : keys) {
        const std::string line(texts->GetRawValue(key).Text());
        // Cuts the key out of the text: "[rangeMax:0] m" gives "rangeMax", and so does
        // "[rangeMax]". A bracket that starts with a slash gives no key, nor does a text without a
        // complete bracket.
        const size_t start = line.find('['), end = line.find_first_of(":]", start);
        const std::string path = start == line.npos || end == line.npos || line[start + 1] == '/'
            ? ""
            : line.substr(start + 1, end - start - 1);
        // The space between key and path lets the row " mass" fit a path that begins with "mass".
        const auto icon = std::ranges::find_if(
            ICONS, [&](const auto& row) { return Contains(key + " " + path, row.first); });
        const auto record = New<ObjectContext>("StatCategoryObject");
        record->SetItem("key", key);
        record->SetItem("statString", fmt::format("[/s.{}]", key));
        record->SetItem("category", key.starts_with("stats_Stack_") ? "Stack Bonus" : "");
        record->SetItem("icon", fmt::format("ui_icons_{}", icon->second));
        // Without a key in the text the record has no "genericStatType" at all, rather than an
        // empty one.
        if (!path.empty()) record->SetItem("genericStatType", path);
        record->SetItem("popupSortOrder", LAST);
        all->SetItem(key, record);
    }
}

// Chooses the lists of stats for definitions that don't name them.
void ChooseStatLists(DefinitionBuild& build) {
    // Only fills gaps: a list that the definition names itself is kept. Everything is derived from
    // "keyStats", so an object without it is skipped.
    build.ForObjects({}, [&](const std::string&, Context& object) {
        const std::string list = TextIn(object, "keyStats");
        if (list.empty()) return;
        std::string category = TextIn(object, "hullCategory");
        if (!category.empty()) category[0] = static_cast<char>(std::toupper(category[0]));
        // The "keyStats" "Hull" with the "hullCategory" "cruiser" gives "HullCruiser_Common". If
        // no such list is defined, the plain "Hull" serves as the common list too.
        const std::string common = fmt::format("{}{}_Common", list, category);
        if (TextIn(object, "stats").empty()) object.SetItem("stats", list);
        if (TextIn(object, "commonStats").empty())
            object.SetItem("commonStats", build.Root().Exists("dialog.stats." + common) ? common : list);
        // Unlike the two values above, which are names of lists, this one is a link to the list
        // itself.
        if (IsModuleTag(TextIn(object, "tag")) && !object.GetRawValue("upgradeStats"))
            object.SetItem("upgradeStats", ">!/dialog.stats." + list);
    });
}

// Sorts the ids of all objects into lists by looking for words in their texts. The tests are
// independent, so one object can land in several lists. SetupRarities later goes through the
// RecipeList made here.
void FillLists(DefinitionBuild& build) {
    DefinitionLists& lists = build.Lists();
    build.ForObjects({}, [&](const std::string& id, Context& object) {
        const std::string filter = TextIn(object, "filter"), tag = TextIn(object, "tag"),
                          techType = TextIn(object, "techType"), race = TextIn(object, "race");
        const auto addIf = [&](bool belongs, DefinitionLists::Texts& list) {
            if (belongs) list.push_back(id);
        };
        // Any filter without "Blueprint" counts as research, so a "Recipe" or a "Module" is also
        // in the ResearchList. An empty filter is in neither group.
        const bool isBlueprint = Contains(filter, "Blueprint"), isEvent = Contains(filter, "Event"),
                   isResearch = !filter.empty() && !isBlueprint;
        addIf(isBlueprint && !isEvent, lists.BlueprintsList);
        addIf(isBlueprint && isEvent, lists.EventBlueprintsList);
        addIf(isResearch, lists.ResearchList);
        addIf(isResearch && Contains(techType, "NAL"), lists.ResearchListNAL);
        addIf(isResearch && Contains(techType, "WEL"), lists.ResearchListWEL);
        addIf(isResearch && Contains(techType, "TAL"), lists.ResearchListTAL);
        addIf(isResearch && Contains(techType, "ACA"), lists.ResearchListACA);
        const bool isItem = !Contains(filter, "Technology") && Contains(race, "Rebel");
        addIf(isItem && Contains(filter, "Equipment"), lists.ShipEquipmentList);
        addIf(isItem && Contains(filter, "Component"), lists.ModuleComponentList);
        addIf(Contains(filter, "Module"), lists.ModuleList);
        addIf(Contains(filter, "Recipe"), lists.RecipeList);
        addIf(Contains(filter, "TimeToken"), lists.TimeTokens);
        addIf(Contains(tag, "Hull"), lists.HullList);
        addIf(Contains(tag, "Formation"), lists.FormationList);
        addIf(Contains(tag, "TurretInfo"), lists.TurretList);
        // Compares the whole tag, while the tests above accept a tag that merely contains the
        // word.
        addIf(tag == "FleetCommander", lists.FleetCommanderList);
    });
    const Ref<Context> objects = build.Root().Get("objects");
    // The sort key is "sortOrder", or "objectorder" where that is 0 or missing. Objects with equal
    // keys stay in the order in which they were visited, because the sort is stable.
    for (DefinitionLists::Texts* list :
        {&lists.HullList, &lists.ShipEquipmentList, &lists.ModuleComponentList, &lists.FleetCommanderList})
        std::ranges::stable_sort(*list, {}, [&](const std::string& id) {
            // Used without a check for null, because the lists hold only ids that were just
            // visited among the objects. An id from elsewhere would break this.
            const Context* object = objects->Exists(id);
            const int order = object->GetValueOrElse("sortOrder", 0);
            return order != 0 ? order : object->GetValueOrElse("objectorder", 0);
        });
}

// Calls back for each child that can be found under the path. If the path itself doesn't exist,
// nothing is called, so a missing table simply leaves its list empty.
static void ForChildren(
    DefinitionBuild& build, std::string_view path, const std::function<void(const Context& child)>& call) {
    const Ref<Context> parent = build.Root().Exists(path);
    if (!parent) return;
    for (std::string_view key : parent->Keys())
        if (const Context* child = parent->Exists(key)) call(*child);
}

void FillLevelLists(DefinitionBuild& build) {
    DefinitionLists& lists = build.Lists();
    int64_t highest = 0;  // a level never needs less experience than the levels before it
    ForChildren(build, "fleetcommanderlevel", [&](const Context& level) {
        highest = std::max(highest, level.GetValueOrElse("xp", int64_t{0}));
        // The experience for a level stands at the index one below it. The list only grows, and a
        // gap is filled with the value of the next level found: after levels 1 and 2, a level 5
        // with 900 sets 3, 4 and 5 to 900. The limit keeps one huge level number from creating a
        // huge list, and a level of 0 or less adds nothing.
        const int count = std::min(level.GetValueOrElse("level", 0), 10'000);
        if (std::ssize(lists.FleetCommanderXpLevels) < count) lists.FleetCommanderXpLevels.resize(count, highest);
    });
    ForChildren(build, "fleetcommanderxpgainscale", [&](const Context& scale) {
        // The reference is to the entry just added, and is used only before the next one is added,
        // which could move the entries.
        const auto& data = lists.FleetCommanderXpGainScaleDatas.emplace_back(New<FleetCommanderXPGainScaleData>());
        data->levelDiffMin = scale.GetValueOrElse("levelDiffMin", 0);
        data->levelDiffMax = scale.GetValueOrElse("levelDiffMax", 0);
        data->xpScale = scale.GetValueOrElse("xpScale", 0.0f);
    });
    ForChildren(build, "attackThresholds.attackableFleetLevel", [&](const Context& range) {
        const auto& data = lists.AttackableFleetLevels.emplace_back(New<FleetLevelRange>());
        data->playerFleetMinLevel = range.GetValueOrElse("playerFleetMinLevel", 0);
        data->playerFleetMaxLevel = range.GetValueOrElse("playerFleetMaxLevel", 0);
        data->targetMinOffset = range.GetValueOrElse("targetMinOffset", 0);
        data->targetMaxOffset = range.GetValueOrElse("targetMaxOffset", 0);
    });
}

// Turns the relation around: a hull names the core that it refunds, and the table gives all hulls
// for a core. Hulls that name none don't appear.
void GenerateCoreLookup(DefinitionBuild& build) {
    build.ForObjects({"Hull"}, [&](const std::string& id, Context& hull) {
        if (const std::string core = TextIn(hull, "refundConsumable"); !core.empty())
            build.Lists().CoreLookupDictionary[core].push_back(id);
    });
}

void FindBlueprintLootTables(DefinitionBuild& build) {
    const Ref<Context> tables = build.Root().Get("lootTables");
    for (std::string_view name : tables->Keys()) {
        const Context* items = tables->Exists(std::string(name) + ".items");
        // Starts as true for any table that has "items", and a single item with another tag makes
        // it false for good. A table without "items" is never listed, but one whose "items" has no
        // entries is.
        bool isOnly = items != nullptr;
        if (items)
            for (std::string_view item : items->Keys())
                isOnly = isOnly && items->GetValueOrElse(std::string(item) + ".type.tag", "") == "Blueprint";
        if (isOnly) build.Lists().BlueprintLootTables.emplace_back(name);
    }
}

// Definitions with the same id except for the ending, "_01" to "_05", are five sizes of one thing. The first one also
// gets the health of the smallest and of the largest, so that the range can be shown.
void SetupHealthRanges(DefinitionBuild& build) {
    const Ref<Context> objects = build.Root().Get("objects");
    build.ForObjects({}, [&](const std::string& id, Context& first) {
        // Ids with another ending and objects without health both give 0 here, and are left at
        // once.
        const int least = id.ends_with("_01") ? first.GetValueOrElse("health", 0) : 0;
        if (least == 0) return;
        int most = least;
        for (int i = 2; i <= 5; ++i) {
            // Replaces the last digit: "Tank_01" leads to "Tank_02", and so on up to "Tank_05".
            const Context* next = objects->Exists(id.substr(0, id.size() - 1) + ToText(i));
            // A size that doesn't exist is given the smallest health, which ends the loop in the
            // next line. With 100, 150 and 200 and no fourth size, the range is 100 to 200.
            const int health = next ? next->GetValueOrElse("health", 0) : least;
            if (health == least) break;
            // Takes the last health reached and doesn't compare it with the ones before, so the
            // sizes are expected to grow with their number.
            most = health;
        }
        // One size alone, or a second one with equal health, has no range to show, so neither key
        // is set.
        if (most == least) return;
        first.SetItem("healthMin", least);
        first.SetItem("healthMax", most);
    });
}

}  // namespace qd
