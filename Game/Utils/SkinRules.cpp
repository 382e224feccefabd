#include "Game/Utils/SkinRules.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Stats/HullMarks.h"
#include "Lib/Core/Utils/StringFormat.h"

namespace qd::SkinRules {

std::string VersionGroup::Name() const {
    const auto textOf = [](int level) { return level == 0 ? std::string("E") : IntExtensions::ToRomanNumerals(level); };
    std::optional<std::pair<int, int>> levels;
    for (const std::string& type : Hulls)
        if (const Context* hull = DefinitionOf(type)) {
            const int level = hull->GetValueOrElse("markLevel", 0);
            levels = levels ? std::pair(std::min(levels->first, level), std::max(levels->second, level))
                            : std::pair(level, level);
        }
    if (!levels) return "Invalid";
    return Context::Filled(levels->first == levels->second ? "[/s.ship_preview_mk]" : "[/s.ship_preview_mk_range]",
        {textOf(levels->first), textOf(levels->second)});
}

std::vector<VersionGroup> VersionGroupsOf(const Context& skin, const std::vector<std::string>& hulls) {
    std::vector<VersionGroup> groups;
    for (const std::string& hull : hulls) {
        const Context* look = skin.Exists("hulls." + hull);
        if (!look) continue;
        const std::string model = look->GetValueOrElse("template", ""), name = look->GetValueOrElse("skin", "");
        if (groups.empty() || groups.back().Template != model || groups.back().Skin != name)
            groups.push_back({{}, model, name});
        groups.back().Hulls.push_back(hull);
    }
    return groups;
}

static bool IsObtainable(const Context& hull) {
    const Context& root = Context::Root();
    if (hull.GetValueOrElse("hullCategory", "") != "dreadnought"
        && hull.GetValueOrElse("creatorType.blueprintVersion", 0)
            > root.GetValueOrElse("instances.base.GameFeatures.blueprint_version", 0))
        return false;
    const std::string faction = hull.GetValueOrElse("faction", "");
    return faction.empty() || root.GetValueOrElse("factions." + faction + ".isFaction", 1) != 0;
}

std::vector<std::vector<std::string>> HullsOf(const Context& skin) {
    std::vector<std::pair<std::string, std::vector<std::string>>> lines;
    const Context* hulls = skin.Exists("hulls");
    if (!hulls) return {};
    for (const std::string_view key : hulls->Keys()) {
        const std::string hull(key), first = HullMarks::FirstMarkOf(hull);
        const Context* core = DefinitionOf(first);
        if (first.empty() || (core && !IsObtainable(*core))) continue;
        auto line = std::ranges::find(lines, first, &decltype(lines)::value_type::first);
        if (line == lines.end()) line = lines.insert(line, {first, {}});
        line->second.push_back(hull);
    }
    std::vector<std::vector<std::string>> result;
    for (auto& [first, line] : lines) {
        std::ranges::sort(line);
        result.push_back(std::move(line));
    }
    return result;
}

std::vector<FittingSkin> SkinsFor(const Context& hullOrModule) {
    std::vector<FittingSkin> fittings;
    const std::string type = hullOrModule.GetValueOrElse("type", "");
    const Context* skins = hullOrModule.Exists("skins");
    if (!skins) return fittings;
    for (const std::string_view key : skins->Keys()) {
        const Context* skin = DefinitionOf(key);
        const Context* modules = skin ? skin->Exists("modules") : nullptr;
        const Context* hulls = skin ? skin->Exists("hulls") : nullptr;
        if (modules && modules->Exists(type)) fittings.push_back({std::string(key), {type}});
        if (!hulls || !hulls->Exists(type)) continue;
        std::vector<std::string> marks = HullMarks::AvailableOf(type);
        std::erase_if(marks, [&](const std::string& mark) { return !hulls->Exists(mark); });
        if (std::ranges::find(marks, type) == marks.end()) marks = {type};
        fittings.push_back({std::string(key), std::move(marks)});
    }
    return fittings;
}

std::string PictureOf(const Context& look) {
    const std::string descriptor = look.GetValueOrElse("descriptor", "");
    return descriptor.substr(descriptor.rfind('/') + 1) + "_largeicon";
}

// Changes a name such as "ship_rebel_cruiser_icon" to "ship_rebel_cruiser_red_icon".
std::string ShipPicture(std::string_view type, std::string_view skin) {
    const Context* hull = DefinitionOf(type);
    std::string picture = hull ? hull->GetValueOrElse("iconSprite", "") : "";
    const Context* look = hull && !skin.empty() ? hull->Exists("skins." + std::string(skin)) : nullptr;
    const std::string paint = look ? look->GetValueOrElse("skin", "") : "";
    if (!paint.empty()) picture.insert(std::min(picture.rfind('_'), picture.size()), "_" + paint);
    return picture;
}

}  // namespace qd::SkinRules
