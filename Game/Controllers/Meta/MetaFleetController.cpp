#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Utils/MetaUtils.h"

namespace qd {

const LineTable<MetaFleetController> MetaFleetController::LINES{
    {decltype(LINES)::On<&MetaFleetController::ResponseOnConstAttr>("ac")},
};

void MetaFleetController::ResponseOnConstAttr(LineSubject, Text player, int fleetId, SkippedToken, std::optional<int> homePlanet, Text fleetTemplate,
    std::optional<Text> activity, std::optional<Text> tags) {
    mFleetId = fleetId;
    mFleetTemplate = fleetTemplate;
    if (activity)                                       // "NAME/TEMPLATE"
        if (const std::vector<Text> parts = Split(*activity, '/'); parts.size() == 2 && !parts[0].empty() && !parts[1].empty()) {
            mActivityName = parts[0];
            mFleetTemplate = mActivityTemplate = parts[1];
        }
    if (tags) mFleetTags = *tags;
    if (homePlanet) mHomeSector = MetaUtils::GetSectorMap(*homePlanet);
    SetPlayerId(player);
    NOT_BUILT("FleetTemplateManager: asks for the template, which the fleet's node then leads to");
}

std::string MetaFleetController::FleetMissionType() const {
    const std::string mission = Node().GetValueOrElse("fleetTemplate.missionKey", "_");
    return mission.substr(0, mission.find(':'));
}
std::string MetaFleetController::FleetTags() const { return mFleetTags.empty() ? Node().GetValueOrElse("fleetTemplate.searchTags", "") : mFleetTags; }
int MetaFleetController::MatchAllFleetTags(std::span<const Text> tags) const {
    if (tags.empty()) return 0;
    const std::string own = FleetTags();
    const std::vector<Text> all = Split(own, ';');
    return static_cast<int>(std::ranges::count_if(tags, [&](Text tag) { return std::ranges::count(all, tag) > 0; }));
}

}  // namespace qd
