#include "Game/UIControllers/DeepSpace/SectorTexts.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd::SectorTexts {

std::string Of(const std::vector<Ref<ProxyFleet>>& fleets, std::string_view text) {
    if (fleets.empty()) return {};
    const auto nameOf = [](const Ref<ProxyFleet>& fleet) { return fleet->Node().Process("[name] ([level])"); };
    const char* several = fleets.size() == 2 ? "_two]" : "_many]";
    return Context::Filled(std::string(text) + (fleets.size() == 1 ? "]" : several),
        {nameOf(fleets.front()), nameOf(fleets[fleets.size() > 1 ? 1 : 0]), static_cast<int>(fleets.size())});
}

static std::vector<std::string> Texts(const Context& sector, std::string_view key) {
    std::vector<std::string> texts;
    const Context* list = sector.Exists(key);
    for (int i = 0; list && i < list->GetValueOrElse("count", 0); ++i)
        texts.push_back(list->GetValueOrElse(ToText(i), ""));
    return texts;
}

static void Add(std::string& list, const std::string& name) { (list += list.empty() ? "" : ", ") += name; }

std::string About(const std::string& theme) { return Context::Root().GetValueOrElse("s.chart_about_" + theme, ""); }

std::string Factions(const Context& sector) {
    std::string names;
    for (const std::string& name : Texts(sector, "allowedFactions"))
        if (const Context* faction = Context::Root().Exists("factions." + name)) Add(names, faction->Process("[name]"));
    if (names.empty()) return names;
    const Ref<Context> values = New<ContextMap>();
    values->SetPlainText("name", names);
    return values->Process("[/s.sector_map_faction_restriction]");
}

// Lists the hulls that are allowed in a sector. The levels of a hull, such as "HullA" and "HullA_3", are one entry with
// the lowest and the highest level.
std::string Hulls(const Context& sector) {
    struct Group {
        std::string Category, Hull;
        int First, Last;
    };
    std::vector<Group> groups;
    for (const std::string& name : Texts(sector, "allowedHulls")) {
        const std::string category = Context::Root().GetValueOrElse("objects." + name + ".uiCategory", "");
        int mark = 1;
        if (category.empty() || name.size() < category.size()
            || (name.size() > category.size() && !FromText(std::string_view(name).substr(category.size() + 1), mark)))
            continue;
        const auto group = std::ranges::find(groups, category, &Group::Category);
        if (group == groups.end()) groups.push_back({category, name, mark, mark});
        else group->First = std::min(group->First, mark), group->Last = std::max(group->Last, mark);
    }
    std::string names;
    for (const auto& [category, hull, first, last] : groups) {
        const Ref<Context> values = New<ContextMap>();
        const std::string text = "s.hulls_" + category + "_name";
        values->SetItem("name",
            Context::Root().GetValueOrElse(text, "").empty() ? "[/objects." + hull + ".name]" : "[/" + text + "]");
        values->SetItem("first", first);
        values->SetItem("last", last);
        values->SetItem("levels", first == last ? "[first:L]" : "[/s.chart_levels]");
        const std::string faction = Context::Root().GetValueOrElse("objects." + hull + ".faction", "");
        std::string color = Context::Root().GetValueOrElse("factions." + faction + ".primaryColour", "FFFFFF");
        if (color.starts_with("0x")) color.erase(0, 2);
        values->SetPlainText("color", color);
        Add(names, values->Process("[/s.sector_map_hull_restriction]"));
    }
    return names;
}

}  // namespace qd::SectorTexts
