#pragma once
#include <string>

namespace qd {

// A fleet of the game that somebody looks for.
struct FleetTarget {
    // any of a template, any of a mission's kind, a certain one by type and tags
    enum class By { TEMPLATE, MISSION, ITSELF };
    By SoughtBy = By::TEMPLATE;
    std::string Type = {};                  // a template: "objects.TYPE"
    int Level = 0;                          // below 1: any
    std::string MissionId = {}, Tags = {};  // "elite;ore"

    // a certain one, as its definition says
    static FleetTarget OfType(std::string_view type, std::string_view tags = {});
    // the same again, as players have chosen it among the targets of an activity
    static FleetTarget OfActivity(const std::string& type, int level) {
        return {.Type = type, .Level = level, .MissionId = "PP:" + type};
    }
    // such fleets live on sectors, not around planets; the map, if somebody knows it
    bool IsOnSector(int mapId = -1) const;
};

}  // namespace qd
