#include "Game/Utils/Needs/BlueprintLists.h"
#include "Game/Data/GameState.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd::BlueprintLists {

static constexpr Logger blueprintLog("BlueprintLists");
static constexpr std::pair<std::string_view, BlueprintTabs> CATEGORIES[] = {{"Hull", BlueprintTabs::Hull},
    {"Formation", BlueprintTabs::Hull}, {"Weapon", BlueprintTabs::Weapon}, {"Armor", BlueprintTabs::Armor},
    {"Shield", BlueprintTabs::Shield}, {"Special", BlueprintTabs::Special}};

static const auto* Find(std::string_view category) {
    const auto* found = std::ranges::find(CATEGORIES, category, [](const auto& row) { return row.first; });
    return found == std::end(CATEGORIES) ? nullptr : found;
}

BlueprintTabs TabOf(std::string_view category) {
    const auto* row = Find(category);
    return row ? row->second : BlueprintTabs::Hull;
}

std::vector<std::string> Of(BlueprintTabs tab, int version) {
    std::vector<std::string> places;
    const DefinitionLists& lists = GameState::CurrentLists();
    for (const auto* list : {&lists.BlueprintsList, &lists.EventBlueprintsList})
        for (const std::string& id : *list) {
            const std::string place = "objects." + id;
            const Context* blueprint = Context::Root().Exists(place);
            if (!blueprint
                || blueprint->GetValueOrElse("finalItemType.dependsOn", "").find("Unobtainium") != std::string::npos
                || blueprint->GetValueOrElse("blueprintVersion", version) > version)
                continue;
            const std::string category = blueprint->GetValueOrElse("finalItemType.invCategory", "");
            if (const auto* row = Find(category); !row)
                blueprintLog.Warn("Unknown Blueprint Type: ", category, " for context path ", place);
            else if (row->second == tab) places.push_back(place);
        }
    return places;
}

}  // namespace qd::BlueprintLists
