/*
 * Turns the server's lines about fleets into nodes of the data tree. The line tables pick a
 * handler by the line's code: one describes a fleet, one fills its loot tables, and one sets its
 * looks. The handlers keep nothing in the object, since all results live under "objects" and
 * "lootTables". The description has to come first, because loot and looks need the fleet's node,
 * and the choice of an icon reads the "rank" that the description writes.
 */
#include "Game/Controllers/Base/Events/Activities/FleetTemplates.h"
#include "Game/Data/ObjectContext.h"
#include "Game/Doors/FleetTemplates.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

template <class Table> static Table LinesOfFleets(size_t codeAt) {
    return Table(
        {
            // describes a fleet: the type that it is based on, its level, and the points that it brings
            {Table::template On<&FleetTemplates::AddFleetTemplateContext>("fpp")},
            // what such a fleet drops
            {Table::template On<&FleetTemplates::AddFleetTemplateLootContext>("flpp")},
            // the looks of such a fleet
            {Table::template On<&FleetTemplates::AddFleetTemplateThemeContext>("ftm")},
        },
        codeAt);
}

// Both tables know the same three codes and differ only in the place where the code stands in the
// line.
const LineTable<FleetTemplates> FleetTemplates::EVENTS = LinesOfFleets<LineTable<FleetTemplates>>(2),
                                FleetTemplates::SECTORS = LinesOfFleets<LineTable<FleetTemplates>>(1);

bool FleetTemplates::DispatchEvent(Tokens line) {
    // A temporary object is enough: the handlers are const and write to the data tree.
    FleetTemplates fleets;
    return EVENTS.Dispatch(fleets, line);
}

bool FleetTemplates::DispatchSector(Tokens line) {
    FleetTemplates fleets;
    return SECTORS.Dispatch(fleets, line);
}

static std::string PathOf(std::string_view place, std::string_view id) {
    return std::string(place) + "." + std::string(id);
}

static Ref<Context> FindFleetTemplate(std::string_view id) {
    // Finds any node under "objects", not just fleets; the loot code below looks up items with it
    // too.
    return id.empty() ? nullptr : Context::Root().Exists(PathOf("objects", id));
}

static bool HasOwnKey(const Context& context, std::string_view wanted) {
    for (const std::string_view key : context.Keys())
        if (key == wanted) return true;
    return false;
}

// Whether the server has described this fleet. The description gives the fleet its own "type". A "type" that the fleet
// inherits from another fleet doesn't count.
bool FleetTemplates::IsDefined(Text id) {
    const Ref<Context> fleet = FindFleetTemplate(id);
    return fleet && HasOwnKey(*fleet, "type");
}

std::vector<std::string> FleetTemplates::ReadTargets(Text fleets) {
    std::vector<std::string> targets;
    for (const Text target : Split(fleets, ';'))
        if (IsDefined(target)) targets.emplace_back(target);
    // Lowest rank first; fleets of equal rank keep the order of the text. Ranks 5, 3, 5 for
    // "A;B;C" give B, A, C. The lookup can't return null here, because the loop above let only
    // defined fleets in.
    std::ranges::stable_sort(
        targets, {}, [](const std::string& id) { return FindFleetTemplate(id)->GetValueOrElse("rank", 0); });
    return targets;
}

void FleetTemplates::RequestUnknown(Text fleets, const Ref<CallWith<Text>>& onDefined) {
    // Any node under "objects" is enough to skip the request, which is a weaker test than
    // IsDefined. For a fleet that is skipped, `onDefined` isn't passed on.
    for (const Text target : Split(fleets, ';'))
        if (!target.empty() && !FindFleetTemplate(target)) doors::FleetTemplates::Request(target, onDefined);
}

void FleetTemplates::AddFleetTemplateContext(Text id, Text baseTemplate, Text resistanceKey, std::optional<int> level,
    std::optional<int> points, std::optional<int> blitzMin, std::optional<int> blitzMax,
    std::optional<int> leaderboardPoints) const {
    // A dot would split the id into two steps of a path, and a fleet based on itself would inherit
    // in a circle. The exception comes before anything is written.
    if (id.empty() || id.find('.') != id.npos || id == baseTemplate)
        throw BadLine("a fleet can't be called " + std::string(id));
    const Ref<Context> fleet = Context::Root().Get(PathOf("objects", id));
    const Ref<Context> base = FindFleetTemplate(baseTemplate);
    if (base && base->GetValueOrElse("tag", "") == "FleetTemplate") {
        fleet->SetItem("_inherits", ">!/" + PathOf("objects", baseTemplate));
        // This own "type" is what IsDefined looks for. A fleet with an unsuitable base doesn't get
        // it here, though the numbers below are still written.
        fleet->SetItem("type", std::string(id));
        // Without a list of its own, the fleet would share the inherited one with other fleets.
        if (!HasOwnKey(*fleet, "ppActivityList"))
            fleet->SetItem("ppActivityList", Ref<Context>(New<ContextStaticStringList>()));
    } else
        log.Remote("CRITICAL.ZezuRoduController.ResponseOnFleetTemplate", "Fleet ", id,
            " is trying to inherit off something other than a FleetTemplate: ", baseTemplate);
    if (!resistanceKey.empty()) fleet->SetItem("resistanceKey", std::string(resistanceKey));
    // A missing level, or one of 0 or less, leaves the rank as it was.
    if (level.value_or(0) > 0) fleet->SetItem("rank", *level);
    // These numbers can only grow: after 50 points, a line with 30 leaves 50. Values that the line
    // omits aren't touched.
    for (const auto& [key, value] : {std::pair("eventpoint", points), {"blitzMin", blitzMin}, {"blitzMax", blitzMax},
             {"lbpoint", leaderboardPoints}})
        if (value) fleet->SetItem(key, std::max(*value, fleet->GetValueOrElse(key, 0)));
}

// ---- Prizes of fleets ----

namespace {

struct TieredItem {
    std::string_view Id;
    int Tier = 0, FirstVersion = 0, LastVersion = 0;
};

// Reads entries of the form ID:TIER:FIRST:LAST. The ids are views into the line's text, so the
// result must not outlive it.
std::vector<TieredItem> ReadTieredItems(std::span<const std::string_view> texts) {
    std::vector<TieredItem> items;
    for (const std::string_view text : texts) {
        const auto fields = Split(text, ':');
        // Unknown items are dropped before their numbers are checked, so only a known item with
        // bad numbers rejects the line.
        if (text.empty() || !FindFleetTemplate(fields[0])) continue;
        TieredItem item{.Id = fields[0]};
        if (fields.size() < 4 || !FromText(fields[1], item.Tier) || !FromText(fields[2], item.FirstVersion)
            || !FromText(fields[3], item.LastVersion))
            throw BadLine("loot needs its tier and versions: " + std::string(text));
        items.push_back(item);
    }
    return items;
}

}  // namespace

void FleetTemplates::AddFleetTemplateLootContext(Text id, Text allLoot, Text tieredLoot) const {
    const Ref<Context> fleet = FindFleetTemplate(id);
    if (!fleet) return;
    // if both lists are empty, the fleet's own loot is removed, so that it inherits the loot of another fleet
    if (allLoot.empty() && tieredLoot.empty()) {
        for (const char* key : {"generalLoot", "generalLootRedirect", "loot", "lootRedirect"}) fleet->ClearData(key);
        return;
    }
    // The text is the needed progress followed by the items, as in "40;Hull7:1:0:9". Everything
    // that can reject the line is read before the first write, so a bad line leaves the fleet's
    // old loot in place. The subspan relies on Split giving at least one piece, even for an empty
    // text.
    const auto tiered = Split(tieredLoot, ';');
    const std::vector<TieredItem> items = ReadTieredItems(std::span(tiered).subspan(1));
    int leastProgress = 0;
    if (tiered.size() > 1 && !FromText(tiered[0], leastProgress))
        throw BadLine("loot needs the progress that it asks for: " + std::string(tieredLoot));

    const std::string general = std::string(id) + "_loot", better = std::string(id) + "_tieredLoot";
    for (const char* key : {"generalLoot", "loot"}) fleet->SetItem(key, "");
    // The general table is built anew by each call, so entries of an earlier line don't linger.
    // The tiered table further down is filled only once.
    Context::Root().ClearData("lootTables." + general);
    for (const Text entry : Split(allLoot, ';')) {
        if (entry.empty()) continue;
        const auto fields = Split(entry, ':');
        const std::string name(fields[0]);
        // If an item and a table have the same name, the item wins.
        const bool isItem = Context::Root().Exists("objects." + name);
        if (!isItem && !Context::Root().Exists("lootTables." + name)) {
            log.Error("Unable to find loot table item: ", name);
            continue;
        }
        float highlighted = 0;
        // An unreadable highlight counts as 0 and doesn't reject the line, unlike the numbers of
        // tiered loot.
        if (fields.size() > 1 && !FromText(fields[1], highlighted)) highlighted = 0;
        const Ref<Context> item = Context::Root().Get("lootTables." + general)->Get(name);
        item->SetItem("type", (isItem ? ">!/objects." : ">!/lootTables.") + name);
        item->SetItem("highlighted", highlighted);
        item->SetItem("minVersion", 0);
        item->SetItem("category", isItem ? "dynamic" : "loottable");
        // Set inside the loop, so the fleet points to the table only if at least one entry was
        // accepted.
        fleet->SetItem("generalLoot", general);
        fleet->SetItem("generalLootRedirect", ">/lootTables." + general);
    }
    // Fewer than two pieces means that there are no tiered items, even if a progress was given.
    if (tiered.size() < 2) return;

    fleet->SetItem("loot", better);
    fleet->SetItem("lootRedirect", ">/lootTables." + better);
    const Ref<Context> table = Context::Root().Get("lootTables." + better);
    table->SetItem("completedItem.rootPath", "dialog/blueprint/lootTable");
    table->SetItem("minimumProgressRequired", leastProgress);
    const Ref<ContextList> list = table->Get<ContextList>("items");
    if (!list || list->ListCount() > 0) return;  // the list was already filled by an earlier call
    for (const TieredItem& each : items) {
        const Ref<Context> item = New<ObjectContext>("LootItemObjectContext");
        item->SetItem("type", ">!/" + PathOf("objects", each.Id));
        // Tiers in the tree are one higher than in the line: tier 0 becomes 1.
        item->SetItem("tier", each.Tier + 1);
        item->SetItem("minVersion", each.FirstVersion);
        item->SetItem("maxVersion", each.LastVersion);
        item->SetItem("category", "LootTable");
        list->SetItem("NEW", item);
    }
}

// ---- Looks of fleets ----

static const Context* FindFleetTheme(std::string_view id) {
    const Context* theme = id.empty() ? nullptr : Context::Root().Exists(PathOf("fleetThemes", id));
    // A default theme counts as no theme, so callers leave the fleet's looks as they are.
    return theme && theme->GetValueOrElse("isDefault", 0) == 0 ? theme : nullptr;
}

void FleetTemplates::AddFleetTemplateThemeContext(Text id, Text icon, Text theme) const {
    static constexpr Text KEY = "ERROR.ZezuRoduController.RepsonseOnFleetTemplateTheme";
    const Ref<Context> fleet = FindFleetTemplate(id);
    if (!fleet) return log.Remote(KEY, "Unable to find fleet template with id: ", id);
    // Theme and icon are independent: an unknown theme changes nothing here, and the icon is still
    // looked for.
    if (const Context* look = FindFleetTheme(theme)) {
        fleet->SetItem("theme", ">!/" + PathOf("fleetThemes", theme));
        // Lists show the fleet by the theme's name, as maps do.
        if (const std::string name = look->GetValueOrElse("nameContext", ""); !name.empty())
            fleet->SetItem("name", name);
    }
    const Context* icons = FindFleetTheme(icon);
    if (!icons) return;
    const auto* list = dynamic_cast<const ContextList*>(icons->Exists("iconList"));
    if (!list) return log.Remote(KEY, icon, " is missing iconList Context");
    const int level = fleet->GetValueOrElse("rank", 0);
    // Searches from the end and takes the first icon whose least level the fleet reaches. This
    // gives the highest fitting one only if the list is sorted by rising level: with 1, 10 and 20,
    // a fleet of level 15 gets the icon for 10.
    for (int i = list->ListCount() - 1; i >= 0; --i) {
        const Context* fits = list->ValueAt(i).GetContext();
        if (!fits || fits->GetValueOrElse("minFleetLevel", 0) > level) continue;
        const std::string type = fits->GetValueOrElse("type", "");
        fleet->SetItem("iconType", type);
        return fleet->SetItem("fleetType", ">!/objects." + type);
    }
    log.Remote(KEY, "Unable to find a level ", level, " icon for fleet type: ", icon);
}

}  // namespace qd
