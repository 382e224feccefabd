#pragma once
#include <string>

namespace qd {

// Describes the fleets that the player looks for. No player owns such fleets.
struct FleetTarget {
    // any fleet of a template, any fleet of a mission's kind, or a certain one by its type and tags
    enum class By { TEMPLATE, MISSION, ITSELF };
    By SoughtBy = By::TEMPLATE;
    std::string Type = {};                  // a template: "objects.TYPE"
    int Level = 0;                          // below 1: any
    std::string MissionId = {}, Tags = {};  // "elite;ore"

    // a certain one, as its definition says
    static FleetTarget OfType(std::string_view type, std::string_view tags = {});
    // one that the player has chosen among the targets of an activity
    static FleetTarget OfActivity(const std::string& type, int level) {
        return {.Type = type, .Level = level, .MissionId = "PP:" + type};
    }
    // whether such fleets are on maps of sectors, not of planets; the map, if it is known
    bool IsOnSector(int mapId = -1) const;
};

}  // namespace qd
