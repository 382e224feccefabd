#include "Game/Utils/Stats/HullMarks.h"
#include "Game/Data/GameState.h"
#include "Game/Utils/GameContextUtils.h"

namespace qd {

std::string HullMarks::FirstMarkOf(std::string_view hullType) {
    const Context* hull = DefinitionOf(hullType);
    return hull ? hull->GetNonEmptyStringOrElse("coreHullRef", hull->GetValueOrElse("type", "")) : "";
}

std::vector<std::string> HullMarks::AvailableOf(std::string_view hullType) {
    std::vector<std::string> marks;
    const auto& lines = GameState::CurrentLists().HullMarkLookupDictionary;
    const auto line = lines.find(FirstMarkOf(hullType));
    if (line == lines.end() || line->second.empty()) return marks;
    marks.push_back(line->second.front());
    for (const std::string& mark : line->second) {
        const std::string upgrade = "objects." + mark + ".upgradeInfo.0.";
        const std::string next = Context::Root().GetValueOrElse(upgrade + "upgradesTo.type", "");
        const int needed = Context::Root().GetValueOrElse(upgrade + "upgradeResearchType.techVersion", -1);
        if (!next.empty() && needed <= Context::Root().GetValueOrElse("instances.base.GameFeatures.tech", -1)
            && std::ranges::find(marks, next) == marks.end())
            marks.push_back(next);
    }
    return marks;
}

}  // namespace qd
